/*
 * Binds one narrow, right-aligned decimal field to a named entry of a form that the caller owns,
 * and keeps no copy of the text.
 */
import { StyleSheet, TextInput } from "react-native";
import type { FormStore } from "@/ui/formStore";
import { inputStyle, useTheme } from "@/ui/theme";
import { useRule } from "@/ui/useRule";

interface Props {
  of: FormStore;
  /**
   * The form's key for this quantity. The preset replaces a missing entry alone: a field the user
   * has emptied holds "" and stays empty.
   */
  name: string;
  label: string;
  /** Shown until something is typed. */
  preset?: string;
  placeholder?: string;
}

/** A quantity typed at the end of a part's line. */
export function QuantityInput({ of: form, name, label, preset = "", placeholder }: Props) {
  const { colors } = useTheme();
  return (
    <TextInput
      accessibilityLabel={label}
      placeholder={placeholder}
      placeholderTextColor={colors.placeholder}
      keyboardType="decimal-pad"
      value={useRule(form, (typed) => typed[name] ?? preset)}
      onChangeText={(text) => form.fill({ [name]: text })}
      style={[inputStyle(colors), styles.input]}
    />
  );
}

const styles = StyleSheet.create({ input: { width: 96, textAlign: "right" } });
