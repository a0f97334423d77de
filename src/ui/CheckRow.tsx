import type { ReactNode } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  checked: boolean;
  onToggle(): void;
  /** Text, which may hold links. */
  children: ReactNode;
  testID?: string;
}

/** Something to agree to: the whole row ticks the box, a link in its text opens instead. */
export function CheckRow({ checked, onToggle, children, testID }: Props) {
  const { colors, text } = useTheme();
  const box = checked
    ? { borderColor: colors.blaze, backgroundColor: colors.blaze }
    : { borderColor: colors.smoke };
  return (
    <Pressable
      role="checkbox"
      aria-checked={checked}
      testID={testID}
      onPress={() => onToggle()}
      style={styles.row}
    >
      <View style={[styles.box, box]}>
        {checked && <Text style={[styles.tick, { color: colors.ink }]}>✓</Text>}
      </View>
      <Text style={[text.secondary, styles.text]}>{children}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacing.md,
    minHeight: TAP_SIZE,
    marginTop: spacing.md,
  },
  box: {
    width: 24,
    height: 24,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.md,
  },
  tick: { fontSize: 15, lineHeight: 18, fontWeight: "700" },
  text: { flex: 1 },
});
