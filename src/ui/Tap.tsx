import type { Ref } from "react";
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewInstance,
  type ViewStyle,
} from "react-native";

interface Props extends Omit<PressableProps, "style"> {
  ref?: Ref<ViewInstance>;
  style?: StyleProp<ViewStyle>;
}

/** Something to press without a pressed look of its own: it fades under the finger. */
export function Tap({ style, ...press }: Props) {
  return <Pressable role="button" {...press} style={({ pressed }) => [style, pressed && styles.pressed]} />;
}

const styles = StyleSheet.create({ pressed: { opacity: 0.55 } });
