import type { Ref } from "react";
import { ScrollView, type ScrollViewInstance, type ScrollViewProps } from "react-native";
import { TAP_SIZE } from "./theme";

/** More options than these stand in a window. */
export const MANY_OPTIONS = 16;

interface Props extends Omit<ScrollViewProps, "ref" | "style"> {
  ref?: Ref<ScrollViewInstance>;
  /** How many rows are seen at once. Half a row tells of more. */
  rows?: number;
}

/** A long list within a screen: it scrolls by itself, so that what follows it stays within reach. */
export function ScrollWindow({ rows = 7.5, ...props }: Props) {
  return (
    <ScrollView
      nestedScrollEnabled
      persistentScrollbar
      keyboardShouldPersistTaps="handled"
      {...props}
      style={{ maxHeight: rows * TAP_SIZE }}
    />
  );
}
