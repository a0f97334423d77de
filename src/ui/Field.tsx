import type { ComponentProps } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { unbroken } from "@/model/text/texts";
import type { Place } from "./inSight";
import { noteKeystroke } from "./keystrokes";
import { inputStyle, spacing, useTheme } from "./theme";

interface Props extends ComponentProps<typeof TextInput> {
  /** Empty where a text above names the input; it has an `accessibilityLabel` then. */
  label: string;
  /** Takes the place of warning and hint. */
  error?: string;
  /** Takes the hint's place, and stops nobody. */
  warning?: string;
  hint?: string;
  place?: Place;
}

export function Field({ label, error, warning, hint, place, style, ...input }: Props) {
  const { colors, text, tone } = useTheme();
  return (
    <View ref={place} style={styles.field}>
      {!!label && <Text style={text.secondary}>{unbroken(label)}</Text>}
      <TextInput
        accessibilityLabel={label}
        placeholderTextColor={colors.placeholder}
        {...input}
        onChangeText={(typed) => {
          noteKeystroke();
          input.onChangeText?.(typed);
        }}
        style={[
          inputStyle(colors),
          input.multiline && styles.multiline,
          !!error && { borderColor: colors.crit },
          style,
        ]}
      />
      {error ? (
        <Text aria-live="polite" style={[text.caption, tone.crit]}>
          {error}
        </Text>
      ) : warning ? (
        <Text aria-live="polite" style={[text.caption, tone.warn]}>
          {warning}
        </Text>
      ) : (
        !!hint && <Text style={text.caption}>{hint}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacing.xs },
  // Android centres the text of a tall input.
  multiline: { paddingVertical: spacing.md, verticalAlign: "top" },
});
