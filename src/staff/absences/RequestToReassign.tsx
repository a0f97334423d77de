/*
 * Shows a request with the engineer it would go to, and unfolds the list of candidates on a tap.
 * It keeps no state: what is chosen and what is open come from the parent, and taps go back
 * through `toggle` and `choose`.
 */
import { StyleSheet, Text } from "react-native";
import { Group } from "@/ui/Group";
import { OptionRow } from "@/ui/OptionRow";
import { Section } from "@/ui/Section";
import { Tap } from "@/ui/Tap";
import { TAP_SIZE, useTheme } from "@/ui/theme";
import { BriefRequestLines } from "./BriefRequestLines";
import { type Choices, chosenOption, type ReassignRequest } from "./reassignRules";

interface Props {
  request: ReassignRequest;
  made: Choices;
  isOpen: boolean;
  /**
   * Blocks the toggle and also hides a list that is already open, so no choice can change during
   * the hand-over.
   */
  disabled: boolean;
  toggle(): void;
  /** An engineer, or nobody when the request stays where it is. */
  choose(engineerId: string | null): void;
}

/** One request of an absent engineer, with those who could take it. */
export function RequestToReassign({ request, made, isOpen, disabled, toggle, choose }: Props) {
  const { text, tone } = useTheme();
  // The same rule builds the plan, so the name shown here is the one that is sent. Undefined
  // covers a null choice, a missing suggestion and a suggestion that is not among the options.
  const chosen = chosenOption(request, made);
  // Tells a request that could be handed over but will not be from one that has no candidates at
  // all.
  const nobody = request.options.length > 0 ? "Не переназначать" : "Назначить некого";
  return (
    <Section>
      <BriefRequestLines request={request} />
      <Tap aria-expanded={isOpen} disabled={disabled} onPress={toggle} style={styles.toggle}>
        <Text style={[text.body, chosen ? tone.blazeText : tone.warn]}>
          {`${chosen ? `→ ${chosen.fullName}` : nobody} ${isOpen ? "▴" : "▾"}`}
        </Text>
      </Tap>
      {isOpen && !disabled && (
        <Group gap="sm" role="radiogroup" aria-label={`Кому передать ${request.number}`}>
          <OptionRow title="Не переназначать" selected={!chosen} onPress={() => choose(null)} />
          {request.options.map(({ userId, fullName, note, absence }) => (
            <OptionRow
              key={userId}
              title={fullName}
              subtitle={absence ? undefined : note}
              warnings={absence ? [absence] : undefined}
              selected={userId === chosen?.userId}
              onPress={() => choose(userId)}
            />
          ))}
        </Group>
      )}
    </Section>
  );
}

const styles = StyleSheet.create({ toggle: { minHeight: TAP_SIZE, justifyContent: "center" } });
