import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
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
export function Row({ label, value }: { label: string; value: string }) {
  const { text } = useTheme();
  return (
    <View style={styles.row}>
      <Text style={[text.caption, styles.label]}>{label}</Text>
      <Text style={[text.body, styles.value]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { marginTop: spacing.xl, gap: spacing.sm },
  card: { padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.lg, paddingVertical: spacing.sm },
  label: { flexShrink: 0, maxWidth: "50%" },
  value: { flex: 1, textAlign: "right" },
});
