import type { ReactNode } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { Tap } from "@/ui/Tap";

interface Props {
  onOpen(): void;
  /** What a screen reader says of the photo. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

/** A thumbnail that opens over the whole screen. */
export function OpenablePhoto({
  onOpen,
  label = "Открыть фото на весь экран",
  style,
  testID,
  children,
}: Props) {
  return (
    <Tap aria-label={label} onPress={onOpen} style={style} testID={testID}>
      {children}
    </Tap>
  );
}
