import type { ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { noteKeystroke } from "./keystrokes";
import { Tap } from "./Tap";
import { spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  label: string;
  checked: boolean;
  disabled?: boolean;
  onPress(): void;
  /** A picture of it, above the label. It ticks too. */
  children?: ReactNode;
}

/** One of several things to tick, as a line of text. */
export function Check({ label, checked, disabled = false, onPress, children }: Props) {
  const { colors, text } = useTheme();
  const color = disabled && { color: colors.smoke };
  return (
    <Tap
      role="checkbox"
      aria-checked={checked}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={() => {
        noteKeystroke();
        onPress();
      }}
    >
      {children}
      <View style={styles.check}>
        <Text style={[text.body, styles.box, color]}>{checked ? "☑" : "☐"}</Text>
        <Text style={[text.body, styles.label, color]}>{label}</Text>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  check: { minHeight: TAP_SIZE, flexDirection: "row", alignItems: "center", gap: spacing.sm },
  // The sign is smaller than a letter, and read in the sun.
  box: { fontSize: 22 },
  label: { flex: 1 },
});
