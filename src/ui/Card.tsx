import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { endLists } from "./Entry";
import { radius, spacing, useTheme } from "./theme";

/** One record in a frame of its own. */
export function Card({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: colors.steel, borderColor: colors.iron }]}>
      {endLists(children)}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.lg, padding: spacing.lg, borderWidth: 1, borderRadius: radius.md },
});
