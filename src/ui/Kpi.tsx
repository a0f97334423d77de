/*
 * Draws a tile with a large figure, its label and a stripe down the left edge in the figure's
 * colour.
 */
import { StyleSheet, Text, View } from "react-native";
import { radius, spacing, useTheme } from "./theme";

interface Props {
  value: number | string;
  label: string;
  /**
   * Goes into the styles as it is, so it must be a colour and not the name of one in the theme.
   */
  accent: string;
}

/** A figure at a glance. */
export function Kpi({ value, label, accent }: Props) {
  const { colors, text } = useTheme();
  return (
    <View style={[styles.tile, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      <View style={[styles.stripe, { backgroundColor: accent }]} />
      <Text style={[text.title, styles.value, { color: accent }]}>{value}</Text>
      <Text style={[text.caption, styles.label]}>{label}</Text>
    </View>
  );
}

/**
 * The label asks for 76 points: beside a figure 80 wide in a row of 150 it finds only 70, and
 * wraps below. `overflow` cuts the stripe to the rounded corners.
 */
const styles = StyleSheet.create({
  tile: {
    flexGrow: 1,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    columnGap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
    overflow: "hidden",
  },
  stripe: { position: "absolute", left: 0, top: 0, bottom: 0, width: 4 },
  // Beside a short figure, below a long one.
  label: { flexGrow: 1, flexShrink: 1, flexBasis: 76 },
  value: { fontSize: 34, lineHeight: 38 },
});
