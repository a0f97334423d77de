/*
 * Frames its children in a padded box on the theme's `steel`; `frame` picks a palette key for the
 * border alone. What `usePressedPlace` returns is spread before `style`, so the card's own style
 * would win over one in it.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { usePressedPlace } from "./inSight";
import type { Palette } from "./palettes";
import { radius, spacing, useTheme } from "./theme";

interface Props {
  /** The colour of its frame. */
  frame?: keyof Palette;
  children: ReactNode;
}

/** One record in a frame of its own. */
export function Card({ frame = "iron", children }: Props) {
  const { colors } = useTheme();
  return (
    <View
      {...usePressedPlace()}
      style={[styles.card, { backgroundColor: colors.steel, borderColor: colors[frame] }]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.lg, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});
