/*
 * Shows the photos chosen for a form as a row of thumbnails, with buttons for adding more. The
 * list belongs to the parent: adding and removing both hand a new array to `onChange`, and the row
 * changes once that array comes back as the prop. A ref mirrors the latest prop for photos that
 * arrive some time after the button was pressed.
 */
import { useEffect, useRef } from "react";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { noteKeystroke } from "@/ui/keystrokes";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { LocalImage } from "./LocalImage";
import { PhotoButtons } from "./PhotoButtons";
import type { PickedPhoto } from "./takePhoto";

interface Props {
  photos: readonly PickedPhoto[];
  onChange(photos: PickedPhoto[]): void;
  /**
   * At this many the buttons go away, and a photo that still arrives is cut off.
   */
  limit: number;
  /** What the photos are. */
  label: string;
  testID?: string;
}

/** The photos that a form will send: taken and removed here, kept by the form. */
export function PickedPhotos({ photos, onChange, limit, label, testID = "picked-photos" }: Props) {
  const { text } = useTheme();
  // One may be removed while the next one is made.
  const kept = useRef(photos);
  // Keeps a late photo from bringing back a removed one: if A and B were there and A goes while C
  // is being made, the result is B and C.
  useEffect(() => {
    kept.current = photos;
  }, [photos]);
  return (
    <View testID={testID} style={styles.block}>
      <Text style={text.secondary}>{`${label} · ${photos.length} из ${limit}`}</Text>
      {photos.length > 0 && (
        <>
          <ScrollView horizontal contentContainerStyle={styles.row}>
            {photos.map((photo, index) => (
              <Tap
                key={photo.uri}
                role="button"
                aria-label={`Убрать фото ${index + 1}`}
                onLongPress={() => {
                  noteKeystroke();
                  onChange(photos.filter((other) => other !== photo));
                }}
              >
                <LocalImage uri={photo.uri} style={styles.thumb} />
              </Tap>
            ))}
          </ScrollView>
          <Text style={text.caption}>Удержите фото, чтобы убрать</Text>
        </>
      )}
      {photos.length < limit && (
        <PhotoButtons
          testID={testID}
          onPhoto={(photo) => onChange([...kept.current, photo].slice(0, limit))}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: spacing.sm },
  row: { flexDirection: "row", gap: spacing.sm },
  thumb: { width: 88, height: 66, borderRadius: radius.md },
});
