import type { Ref } from "react";
import { Pressable, StyleSheet, Text, type ViewInstance } from "react-native";
import { noteKeystroke } from "./keystrokes";
import { radius, spacing, TAP_SIZE, useTheme } from "./theme";

interface Props {
  ref?: Ref<ViewInstance>;
  title: string;
  subtitle?: string;
  warnings?: readonly string[];
  /** Given where the choice stays on the screen. */
  selected?: boolean;
  /** Only chooses what a list shows, and nothing that is sent. */
  filters?: boolean;
  /** Several may be chosen. */
  many?: boolean;
  disabled?: boolean;
  onPress(): void;
  testID?: string;
}

/** A card to choose by a tap. */
export function OptionRow(props: Props) {
  const { ref, title, subtitle, warnings, selected, filters, many, disabled, onPress, testID } = props;
  const { colors, text } = useTheme();
  return (
    <Pressable
      ref={ref}
      role={selected === undefined ? "button" : many ? "checkbox" : "radio"}
      aria-checked={selected}
      aria-disabled={disabled}
      disabled={disabled}
      testID={testID}
      onPress={() => {
        if (selected !== undefined && !filters) noteKeystroke();
        onPress();
      }}
      style={({ pressed }) => [
        styles.card,
        { backgroundColor: pressed ? colors.iron : colors.steel, borderColor: colors.iron },
        selected && [styles.selected, { borderColor: colors.blaze }],
      ]}
    >
      <Text style={[text.body, disabled && { color: colors.smoke }]}>{title}</Text>
      {!!subtitle && <Text style={text.caption}>{subtitle}</Text>}
      {warnings?.map((warning) => (
        <Text key={warning} style={[text.caption, { color: colors.warn }]}>
          ⚠ {warning}
        </Text>
      ))}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    minHeight: TAP_SIZE + 8,
    justifyContent: "center",
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  // The wider border takes its point from the inner space, so the text stays where it was.
  selected: { borderWidth: 2, paddingHorizontal: spacing.md - 1, paddingVertical: spacing.sm - 1 },
});
