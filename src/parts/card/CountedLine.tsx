import type { ComponentProps } from "react";
import { Text } from "react-native";
import { QuantityInput } from "@/ui/QuantityInput";
import { useTheme } from "@/ui/theme";

interface Props extends Omit<ComponentProps<typeof QuantityInput>, "children"> {
  text: string;
}

/** A part of an order, and how many pieces of it come or go. */
export function CountedLine({ text: words, ...input }: Props) {
  const { text } = useTheme();
  return (
    <QuantityInput {...input}>
      <Text style={text.body}>{words}</Text>
    </QuantityInput>
  );
}
