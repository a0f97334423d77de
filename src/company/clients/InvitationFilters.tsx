import { ScrollView, StyleSheet, Text } from "react-native";
import { Chip } from "@/ui/Chip";
import { Group } from "@/ui/Group";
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
    <Group gap="sm">
      <Text style={text.caption}>{LABEL}</Text>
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
    </Group>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.sm },
});
