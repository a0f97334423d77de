/*
 * Draws photos as tiles that can be ticked, and keeps no choice of its own: chosen comes from the
 * parent, and toggle reports the key tapped. A photo known to the server is loaded by its id, one
 * still on the phone from its file.
 */
import { StyleSheet, View } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import { LocalImage } from "@/media/LocalImage";
import { Check } from "@/ui/Check";
import { radius, spacing, useTheme } from "@/ui/theme";

interface PhotoToCheck {
  /**
   * What chosen holds and toggle gets. The photoId can't serve for that, as it is null before the
   * upload.
   */
  key: string;
  /** None while the photo is only on the phone. */
  photoId: string | null;
  /** Its file there. */
  uri?: string | undefined;
}

interface Props {
  photos: readonly PhotoToCheck[];
  chosen: readonly string[];
  /** No more can be chosen. */
  isFull?: boolean;
  toggle(key: string): void;
}

/** The photos of a request to choose from. */
export function PhotoChecks({ photos, chosen, isFull = false, toggle }: Props) {
  const { colors } = useTheme();
  if (photos.length === 0) return null;
  return (
    <View style={styles.photos}>
      {photos.map(({ key, photoId, uri }, index) => {
        const isChosen = chosen.includes(key);
        // The border is always there and takes the background's colour when not chosen, so ticking
        // a photo doesn't shift its neighbours.
        const look = [
          styles.photo,
          { backgroundColor: colors.iron, borderColor: isChosen ? colors.blaze : colors.iron },
        ];
        // The photoId goes before the uri. With neither, the check stands without a picture but
        // can still be ticked.
        return (
          <Check
            key={key}
            label={`Фото ${index + 1}`}
            checked={isChosen}
            disabled={isFull && !isChosen}
            onPress={() => toggle(key)}
          >
            {photoId ? (
              <AuthImage url={`/api/v1${at("photos", photoId)}`} style={look} />
            ) : (
              uri && <LocalImage uri={uri} style={look} />
            )}
          </Check>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.md },
  photo: { width: 120, height: 90, borderWidth: 3, borderRadius: radius.md },
});
