import { ScrollView, StyleSheet, Text } from "react-native";
import { Chip } from "@/ui/Chip";
import { spacing, useTheme } from "@/ui/theme";
import type { InvitationFilter } from "./clientQueries";
import { INVITATION_FILTERS } from "./invitationRules";

interface Props {
  chosen: InvitationFilter;
  choose(filter: InvitationFilter): void;
}

const LABEL = "Состояние приглашения";

/** Narrows the register to one state of the invitation. */
export function InvitationFilters({ chosen, choose }: Props) {
  const { text } = useTheme();
  return (
    <>
      <Text style={[text.caption, styles.label]}>{LABEL}</Text>
      <ScrollView
        horizontal
        role="radiogroup"
        aria-label={LABEL}
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.row}
      >
        {INVITATION_FILTERS.map(({ value, label }) => (
          <Chip
            key={value}
            role="radio"
            label={label}
            selected={value === chosen}
            onPress={() => choose(value)}
          />
        ))}
      </ScrollView>
    </>
  );
}

const styles = StyleSheet.create({
  label: { marginTop: spacing.lg },
  row: { gap: spacing.sm, marginTop: spacing.xs },
});
