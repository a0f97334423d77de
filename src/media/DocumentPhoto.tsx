/*
 * Shows either the buttons that get a photo or the photo with a button to remove it. It keeps no
 * state: both ways report through onPhoto, and the photo that the caller passes back decides what
 * is shown next.
 */
import { StyleSheet, Text } from "react-native";
import { Group } from "@/ui/Group";
import { noteKeystroke } from "@/ui/keystrokes";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { radius, useTheme } from "@/ui/theme";
import { LocalImage } from "./LocalImage";
import { PhotoButtons } from "./PhotoButtons";
import { DOCUMENT_MAX_DIMENSION } from "./photoSizes";
import type { PickedPhoto } from "./takePhoto";

interface Props {
  label?: string;
  photo: PickedPhoto | null;
  /**
   * Null means that the photo was removed; a caller has to store it, or the preview stays.
   */
  onPhoto(photo: PickedPhoto | null): void;
}

/** The photo of a paper: taken or picked, shown whole, taken back. */
export function DocumentPhoto({ label, photo, onPhoto }: Props) {
  const { text } = useTheme();
  return (
    <Group gap="sm">
      {!!label && <Text style={text.secondary}>{label}</Text>}
      {photo ? (
        <>
          <LocalImage
            uri={photo.uri}
            fit="contain"
            style={styles.preview}
            accessibilityLabel="Фото документа"
          />
          <PrimaryButton
            secondary
            title="Убрать фото"
            onPress={() => {
              // Removing a photo is noted like typing, before the caller hears of it.
              noteKeystroke();
              onPhoto(null);
            }}
          />
        </>
      ) : (
        <PhotoButtons maxDimension={DOCUMENT_MAX_DIMENSION} onPhoto={onPhoto} />
      )}
    </Group>
  );
}

/**
 * The height is fixed, so with "contain" a tall page is scaled down whole rather than cropped.
 */
const styles = StyleSheet.create({
  preview: { width: "100%", height: 200, borderRadius: radius.md },
});
