import { StyleSheet, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import { radius, spacing } from "@/ui/theme";

interface Props {
  /** Where on the server they lie: "/api/v1/photos". */
  base: string;
  /** Their ids. */
  photos: readonly string[];
}

/** Photos large enough to read a nameplate on; they open over the whole screen. */
export function ClaimPhotos({ base, photos }: Props) {
  const files = photos.map((id) => ({ id, url: `${base}/${encodeURIComponent(id)}` }));
  const { open, viewer } = usePhotoViewer(files);
  if (files.length === 0) return null;
  return (
    <View style={styles.tiles}>
      {files.map(({ id, url }, index) => (
        <OpenablePhoto
          key={id}
          label={`Фото ${index + 1} из ${files.length} — открыть`}
          onOpen={() => open(index)}
        >
          <AuthImage url={url} thumb={false} style={styles.picture} />
        </OpenablePhoto>
      ))}
      {viewer}
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  picture: { width: 120, height: 90, borderRadius: radius.md },
});
