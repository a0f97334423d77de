import type { ComponentProps } from "react";
import { StyleSheet, Text, View } from "react-native";
import { QuantityInput } from "@/ui/QuantityInput";
import { spacing, useTheme } from "@/ui/theme";
import { countError } from "./receiptRules";

interface Props extends Omit<ComponentProps<typeof QuantityInput>, "error"> {
  text: string;
}

/** A part of an order, and how many pieces of it come or go. */
export function CountedLine({ text: words, ...input }: Props) {
  const { text } = useTheme();
  return (
    <View style={styles.line}>
      <Text style={[text.body, styles.words]}>{words}</Text>
      <QuantityInput {...input} error={countError} />
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", alignItems: "center", gap: spacing.md },
  words: { flex: 1 },
});
