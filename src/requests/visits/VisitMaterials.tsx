/*
 * Shows what was prepared for a visit: the handed notes and photos, carried items, the checklist
 * with any result photos, and the parts planned from the reserve. The texts are made by
 * visitRules, and this code adds layout and images. Handed photos open in a viewer, while result
 * photos are shown in place. A visit without materials draws nothing.
 */
import { StyleSheet, Text, View } from "react-native";
import { at } from "@/core/at";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { FollowUpVisit } from "@/model/requests/followUpVisits";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { radius, spacing, useTheme } from "@/ui/theme";
import {
  carriedLines,
  checkEntries,
  handoverLines,
  hasMaterials,
  photoName,
  plannedPartLines,
} from "./visitRules";

/** What the engineer takes along to a visit: notes, photos, a checklist and parts. */
export function VisitMaterials({ visit }: { visit: FollowUpVisit }) {
  const { text } = useTheme();
  // The default lets a visit without plannedParts pass the length test below; handover may be
  // missing as well, and each block is drawn independently of the other.
  const { requestId, id, handover, plannedParts = [] } = visit;
  // Comes after useTheme, since a hook may not be skipped on some renders.
  if (!hasMaterials(visit)) return null;
  // A checklist result names its photo by id alone, so the address is built here from request,
  // visit and photo. Handed photos bring their own url and do not need this.
  const photoPath = (photoId: string) =>
    `/api/v1${at("requests", requestId, "follow-up-visits", id, "photos", photoId)}`;
  return (
    <View style={styles.materials}>
      <Text role="heading" style={text.label}>
        Материалы выезда
      </Text>
      {handover && (
        <>
          <Lines of={handoverLines(handover)} />
          <HandedPhotos photos={handover.photos} />
          <Lines of={carriedLines(handover)} />
          {checkEntries(handover).map(({ place, label, lines, photoId }) => (
            <View key={place} style={styles.check}>
              <Lines of={lines} />
              {photoId && (
                <AuthImage
                  url={photoPath(photoId)}
                  thumb={false}
                  style={styles.result}
                  accessibilityLabel={`Фото результата · ${label}`}
                />
              )}
            </View>
          ))}
        </>
      )}
      {plannedParts.length > 0 && (
        <Group>
          <Text role="heading" style={text.label}>
            Подготовить из резерва
          </Text>
          <Lines of={plannedPartLines(visit)} />
        </Group>
      )}
    </View>
  );
}

/**
 * Taken from the visit's own type, so it follows a change of the handover there.
 */
type Photos = NonNullable<FollowUpVisit["handover"]>["photos"];

function HandedPhotos({ photos }: { photos: Photos }) {
  // The viewer gets the same array that is mapped below, and open is called with the index in it.
  // Filtering or sorting only one of the two would open the wrong photo.
  const { open, viewer } = usePhotoViewer(photos);
  if (photos.length === 0) return null;
  return (
    <View style={styles.photos}>
      {photos.map(({ id, url, caption }, index) => (
        <OpenablePhoto key={id} label={photoName(caption, index)} onOpen={() => open(index)}>
          <AuthImage url={url} thumb={false} style={styles.photo} />
        </OpenablePhoto>
      ))}
      {viewer}
    </View>
  );
}

const styles = StyleSheet.create({
  materials: { gap: spacing.sm },
  check: { gap: spacing.xs },
  photos: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  photo: { width: 104, height: 78, borderRadius: radius.md },
  result: { width: "100%", height: 170, borderRadius: radius.md },
});
