import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import type { Palette } from "./palettes";
import { radius, spacing, useTheme } from "./theme";

interface SectionProps {
  title: string;
  children: ReactNode;
}

/** A titled card. */
export function Section({ title, children }: SectionProps) {
  const { colors, text } = useTheme();
  return (
    <View style={styles.section}>
      <Text role="heading" style={text.label}>
        {title}
      </Text>
      <View style={[styles.card, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
        {children}
      </View>
    </View>
  );
}

/** A line of a card: what it is, and its value on the right. */
export function Row({ label, value, tone }: { label: string; value: string; tone?: keyof Palette }) {
  const { colors, text } = useTheme();
  return (
    <View style={styles.row}>
      <Text style={[text.caption, styles.label]}>{label}</Text>
      <Text style={[text.body, styles.value, tone && { color: colors[tone] }]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginTop: spacing.xl, gap: spacing.sm },
  card: { padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.lg, paddingVertical: spacing.sm },
  // On one line with the larger letters of the value.
  label: { flexShrink: 0, maxWidth: "50%", paddingTop: spacing.xs },
  value: { flex: 1, textAlign: "right" },
});
