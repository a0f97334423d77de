import { StyleSheet, Text, View } from "react-native";
import type { Palette } from "./palettes";
import { spacing, useTheme } from "./theme";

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
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.lg },
  // On one line with the larger letters of the value.
  label: { flexShrink: 0, maxWidth: "50%", paddingTop: spacing.xs },
  value: { flex: 1, textAlign: "right" },
});
