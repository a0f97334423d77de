import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useSectionPlace } from "./inSight";
import { spacing } from "./theme";

/** Rows with a button that adds one, or a button that gives way to a form, outside of a section: what comes is seen. */
export function Growing({ children }: { children: ReactNode }) {
  return (
    <View {...useSectionPlace()} style={styles.growing}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ growing: { gap: spacing.lg } });
