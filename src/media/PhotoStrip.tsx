import { ScrollView, StyleSheet } from "react-native";
import { radius, spacing, useTheme } from "@/ui/theme";
import { AuthImage } from "./AuthImage";
import { OpenablePhoto } from "./OpenablePhoto";
import type { ServerPhoto } from "./PhotoViewer";
import { usePhotoViewer } from "./usePhotoViewer";

interface Props {
  photos: readonly ServerPhoto[];
  /** What the photos show, or what a screen reader says of each by its number. */
  label?: string | ((number: number) => string);
  /** Of a thumbnail, in points. */
  size?: number;
}

/** A row of thumbnails that open over the whole screen. */
export function PhotoStrip({ photos, label = "Фото неисправности", size = 104 }: Props) {
  const { colors } = useTheme();
  const { open, viewer } = usePhotoViewer(photos);
  return (
    <>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {photos.map((photo, index) => (
          <OpenablePhoto
            key={photo.id}
            label={
              typeof label === "string"
                ? `${label}, ${index + 1} из ${photos.length} — открыть`
                : label(index + 1)
            }
            onOpen={() => open(index)}
          >
            <AuthImage
              url={photo.url}
              style={[styles.thumb, { backgroundColor: colors.iron, width: size, height: size }]}
            />
          </OpenablePhoto>
        ))}
      </ScrollView>
      {viewer}
    </>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.sm },
  thumb: { borderRadius: radius.md },
});
