import { type ReactNode, useId } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { noteKeystroke } from "./keystrokes";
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
  const label = useId();
  const toggle = () => {
    noteKeystroke();
    onToggle();
  };
  const box = checked
    ? { borderColor: colors.blaze, backgroundColor: colors.blaze }
    : { borderColor: colors.smoke };
  return (
    // A screen reader takes what it can press as a whole, and would never reach the links: to it the box is alone.
    <Pressable accessible={false} focusable={false} onPress={toggle} style={styles.row}>
      <Pressable
        role="checkbox"
        aria-checked={checked}
        aria-labelledby={label}
        testID={testID}
        onPress={toggle}
        style={styles.target}
      >
        <View style={[styles.box, box]}>
          {checked && <Text style={[styles.tick, { color: colors.ink }]}>✓</Text>}
        </View>
      </Pressable>
      <Text id={label} style={[text.secondary, styles.text]}>
        {children}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: spacing.md,
  },
  target: { minHeight: TAP_SIZE, justifyContent: "center" },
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
