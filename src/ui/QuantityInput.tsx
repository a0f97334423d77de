import { StyleSheet, Text, TextInput, View } from "react-native";
import { numberError } from "@/model/text/decimals";
import type { FormStore } from "./formStore";
import { inputStyle, useTheme } from "./theme";
import { useRule } from "./useRule";

interface Props {
  of: FormStore;
  name: string;
  label: string;
  /** Shown until something is typed. */
  preset?: string;
  placeholder?: string;
  /** What is wrong with the typed text; without it, only that it is no number. */
  error?(typed: string): string | undefined;
}

/** A quantity typed at the end of a part's line. */
export function QuantityInput({
  of: form,
  name,
  label,
  preset = "",
  placeholder,
  error = numberError,
}: Props) {
  const { colors, text, tone } = useTheme();
  const typed = useRule(form, (texts) => texts[name] ?? preset);
  const wrong = error(typed);
  return (
    <View style={styles.quantity}>
      <TextInput
        accessibilityLabel={label}
        placeholder={placeholder}
        placeholderTextColor={colors.placeholder}
        keyboardType="decimal-pad"
        value={typed}
        onChangeText={(changed) => form.fill({ [name]: changed })}
        style={[inputStyle(colors), styles.input, !!wrong && { borderColor: colors.crit }]}
      />
      {!!wrong && (
        <Text aria-live="polite" style={[text.caption, tone.crit, styles.input]}>
          {wrong}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ quantity: { width: 96 }, input: { textAlign: "right" } });
