/*
 * Draws a wrapping row of outlined badges, or nothing when the list is empty, so callers needn't
 * check first. The visible text is the short label; where the confirmation comes from is added
 * only to the accessibility label. Kind and brand together form the key, since one brand may occur
 * under two kinds.
 */
import { StyleSheet, Text, View } from "react-native";
import type { ContractorFigures } from "@/model/exchange/listings";
import { badgeLabel, badgeSource } from "@/model/staff/credentials";
import { radius, spacing, useTheme } from "@/ui/theme";

/** The brands that a contractor is confirmed for. */
export function ContractorBadges({ badges }: Pick<ContractorFigures, "badges">) {
  const { colors, text, tone } = useTheme();
  if (badges.length === 0) return null;
  return (
    <View style={styles.badges}>
      {badges.map((badge) => (
        <View key={`${badge.kind} ${badge.brand}`} style={[styles.badge, { borderColor: colors.safe }]}>
          <Text aria-label={`${badgeLabel(badge)}, ${badgeSource(badge)}`} style={[text.caption, tone.safe]}>
            {badgeLabel(badge)}
          </Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  badges: { flexDirection: "row", flexWrap: "wrap", gap: spacing.xs },
  badge: {
    maxWidth: "100%",
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
