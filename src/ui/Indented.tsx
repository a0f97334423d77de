import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { spacing, useTheme } from "./theme";

/** What belongs to the record above it, set off by a line on its left. */
export function Indented({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  return <View style={[styles.indented, { borderLeftColor: colors.plate }]}>{children}</View>;
}

const styles = StyleSheet.create({
  indented: { gap: spacing.lg, paddingLeft: spacing.md, borderLeftWidth: 2 },
});
