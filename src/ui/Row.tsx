import { StyleSheet, Text, View } from "react-native";
import { unbroken } from "@/model/text/texts";
import type { Palette } from "./palettes";
import { spacing, useTheme } from "./theme";
import { useLargeText } from "./useLargeText";

/**
 * A line of a card: what it is, and its value on the right; below it with large letters, and where both are so long
 * that two columns would squeeze them.
 */
export function Row({ label, value, tone }: { label: string; value: string; tone?: keyof Palette }) {
  const { colors, text } = useTheme();
  const isBelow = useLargeText() || Math.min(label.length, value.length) > LONG;
  return (
    <View style={!isBelow && styles.row}>
      <Text style={[text.caption, !isBelow && (value.length > SHORT ? styles.label : styles.wideLabel)]}>
        {label}
      </Text>
      <Text style={[text.body, !isBelow && styles.value, tone && { color: colors[tone] }]}>
        {unbroken(value)}
      </Text>
    </View>
  );
}

/** More letters than half a line takes. */
const LONG = 22;

/** So few letters need a quarter of a line. */
const SHORT = 10;

// On one line with the larger letters of the value.
const label = { flexShrink: 0, paddingTop: spacing.xs };

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "flex-start", gap: spacing.lg },
  label: { ...label, maxWidth: "50%" },
  wideLabel: { ...label, maxWidth: "70%" },
  value: { flex: 1, textAlign: "right" },
});
