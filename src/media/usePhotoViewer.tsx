import { type ReactNode, useState } from "react";
import { Pressable, type StyleProp, type ViewStyle } from "react-native";
import { PhotoViewer, type ServerPhoto } from "./PhotoViewer";

/**
 * Lets a screen's own thumbnails open over the whole screen: wrap each in `OpenablePhoto`, and place `viewer`
 * anywhere.
 */
export function usePhotoViewer(photos: readonly ServerPhoto[]) {
  const [position, open] = useState<number | null>(null);
  const viewer = position !== null && photos.length > 0 && (
    <PhotoViewer photos={photos} start={Math.min(position, photos.length - 1)} onClose={() => open(null)} />
  );
  return { open, viewer };
}

interface Props {
  onOpen(): void;
  /** What a screen reader says of the photo. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}

export function OpenablePhoto({
  onOpen,
  label = "Открыть фото на весь экран",
  style,
  testID,
  children,
}: Props) {
  return (
    <Pressable role="button" aria-label={label} onPress={onOpen} style={style} testID={testID}>
      {children}
    </Pressable>
  );
}
