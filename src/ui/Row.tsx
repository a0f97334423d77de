import { StyleSheet, Text, View } from "react-native";
import { unbroken } from "@/model/text/texts";
import type { Palette } from "./palettes";
import { spacing, useTheme } from "./theme";
import { useLargeText } from "./useLargeText";

/** A line of a card: what it is, and its value on the right; below it with large letters, so that no word breaks. */
export function Row({ label, value, tone }: { label: string; value: string; tone?: keyof Palette }) {
  const { colors, text } = useTheme();
  const isLarge = useLargeText();
  return (
    <View style={!isLarge && styles.row}>
      <Text style={[text.caption, !isLarge && styles.label]}>{label}</Text>
      <Text style={[text.body, !isLarge && styles.value, tone && { color: colors[tone] }]}>
        {unbroken(value)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.lg },
  // On one line with the larger letters of the value.
  label: { flexShrink: 0, maxWidth: "50%", paddingTop: spacing.xs },
  value: { flex: 1, textAlign: "right" },
});
