import type { StyleProp, TextProps, TextStyle } from "react-native";

/** Breaks a title into lines of about the same length, so that no word stands alone on the last one. */
export const evenLines = (style: StyleProp<TextStyle>): TextProps => ({
  style,
  textBreakStrategy: "balanced",
});
