/*
 * Balances the lines through CSS; standing last, textWrap overrides the caller's own.
 */
import type { StyleProp, TextProps, TextStyle } from "react-native";

export const evenLines = (style: StyleProp<TextStyle>): TextProps => ({
  style: [style, { textWrap: "balance" } as TextStyle],
});
