/*
 * Lays out a part beside or above a number field whose text lives in a form store. The text is
 * read from the store under `name`, checked on every render and written back with each change, so
 * no copy of it is kept here. An error colours the border and stands below the field, but does not
 * keep the text from reaching the store.
 */
import type { ReactNode } from "react";
import { StyleSheet, Text, TextInput, View } from "react-native";
import { NOT_BELOW_ZERO, numberError } from "@/model/text/decimals";
import type { FormStore } from "./formStore";
import { noteKeystroke } from "./keystrokes";
import { inputStyle, spacing, useTheme } from "./theme";
import { useLargeText } from "./useLargeText";
import { useRule } from "./useRule";

interface Props {
  of: FormStore;
  name: string;
  label: string;
  /** Shown until something is typed. */
  preset?: string;
  placeholder?: string;
  /** What is counted. */
  children: ReactNode;
}

/** A part, and its quantity to type at the end of the line; below it with large letters, so that no word breaks. */
export function QuantityInput({ of: form, name, label, preset = "", placeholder, children }: Props) {
  const { colors, text, tone } = useTheme();
  // Only a missing text falls back to `preset`: a cleared field holds "" and stays empty, where
  // `||` would bring the preset back. Showing the preset does not fill it into the store.
  const typed = useRule(form, (texts) => texts[name] ?? preset);
  // The preset is judged as well, before anything is typed.
  const wrong = numberError(typed, NOT_BELOW_ZERO);
  const isLarge = useLargeText();
  return (
    <View style={isLarge ? styles.column : styles.row}>
      <View style={!isLarge && styles.words}>{children}</View>
      <View style={!isLarge && styles.quantity}>
        <TextInput
          accessibilityLabel={label}
          placeholder={placeholder}
          placeholderTextColor={colors.placeholder}
          keyboardType="decimal-pad"
          value={typed}
          onChangeText={(changed) => {
            noteKeystroke();
            form.fill({ [name]: changed });
          }}
          style={[inputStyle(colors), styles.input, !!wrong && { borderColor: colors.crit }]}
        />
        {!!wrong && (
          <Text aria-live="polite" style={[text.caption, tone.crit, styles.input]}>
            {wrong}
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  column: { gap: spacing.sm },
  words: { flex: 1 },
  quantity: { width: 96 },
  input: { textAlign: "right" },
});
