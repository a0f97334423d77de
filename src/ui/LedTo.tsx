import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useLedTo } from "./inSight";
import { spacing } from "./theme";

/** The parts of a screen that a link has led to: they stand at the top of what is seen. */
export const LedTo = ({ children }: { children: ReactNode }) => (
  <View ref={useLedTo()} style={styles.parts}>
    {children}
  </View>
);

const styles = StyleSheet.create({ parts: { gap: spacing.lg } });
