/*
 * Draws the form in which a new view gets its name, search text and filters. The form store passed
 * in holds all of it as texts, and `viewBody` turns them into what is sent, or null when there is
 * nothing to save. The filter chips keep no state of their own: each reads its mark from the store
 * and writes the changed text back.
 */
import { StyleSheet, Text, View } from "react-native";
import { REQUEST_STATUSES, STATUS_META } from "@/model/requests/requestCodes";
import { REQUEST_VIEW_NAME_MAX } from "@/model/requests/savedViews";
import { Chip } from "@/ui/Chip";
import { Form } from "@/ui/Form";
import { FormField } from "@/ui/FormField";
import type { FormStore } from "@/ui/formStore";
import { noteKeystroke } from "@/ui/keystrokes";
import { spacing, useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { useRule } from "@/ui/useRule";
import { hasStatus, toggleStatus, type ViewTexts, viewBody } from "./viewRules";

interface Props {
  of: FormStore<keyof ViewTexts>;
  /**
   * The change belongs to the parent, whose `busy` may also cover other work on the views.
   */
  store: Change<{ name: string; query: string }>;
}

/**
 * `lacks` names one thing at a time: the name while it is blank, and after that something to
 * search for. Any one of search text, status or overdue is enough for the latter.
 */
export function NewViewForm({ of: form, store }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Text role="heading" style={[text.label, styles.title]}>
        Новая подборка
      </Text>
      <Form
        of={form}
        body={viewBody}
        lacks={({ name }) => [name.trim() ? "что искать" : "название"]}
        change={store}
        save="Сохранить подборку"
      >
        <FormField of={form} name="name" label="Название" maxLength={REQUEST_VIEW_NAME_MAX} />
        <FormField of={form} name="search" label="Номер или текст заявки" maxLength={200} />
        <View style={styles.filters}>
          {REQUEST_STATUSES.map((status) => (
            <Toggle
              key={status}
              of={form}
              label={STATUS_META[status].label}
              isOn={(typed) => hasStatus(typed, status)}
              flip={(typed) => toggleStatus(typed, status)}
            />
          ))}
          <Toggle
            of={form}
            label="Просроченные"
            isOn={({ overdue }) => !!overdue}
            flip={({ overdue }) => ({ overdue: overdue ? "" : "1" })}
          />
        </View>
      </Form>
    </>
  );
}

interface ToggleProps {
  of: FormStore<keyof ViewTexts>;
  label: string;
  /**
   * Works out the mark from the typed texts, so filling the form with empty texts also clears the
   * chips.
   */
  isOn(typed: ViewTexts): boolean;
  /**
   * Returns just the field that changes. Overdue, for example, goes from "" to "1" and back.
   */
  flip(typed: ViewTexts): Partial<ViewTexts>;
}

function Toggle({ of: form, label, isOn, flip }: ToggleProps) {
  const selected = useRule(form, isOn);
  return (
    <Chip
      role="checkbox"
      label={label}
      selected={selected}
      onPress={() => {
        // A press on a chip changes the form without any typing, so it is noted here by hand.
        noteKeystroke();
        // The texts are read at the moment of the press, not taken from the last render, so `flip`
        // starts from the current choice of statuses.
        form.fill(flip(form.get()));
      }}
    />
  );
}

const styles = StyleSheet.create({
  // It follows the requests of the chosen view.
  title: { paddingTop: spacing.lg },
  filters: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
});
