/*
 * Lays out a frame for each kind of photo that a request needs, and lets the user fill it from the
 * camera or the gallery. photoSlots joins the server's photos with the queued ones into one slot
 * per kind; Slot turns that into a title, a note and buttons, and Picture chooses what the frame
 * shows. New photos go through usePhotoWork into the queue and come back here by way of
 * useQueuedPhotos.
 */
import { StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { pickFromLibrary, takePhoto } from "@/media/takePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import { PHOTO_KIND_LABELS, type PhotoKind, photoLimit } from "@/model/requests/requestPhotos";
import { FONT } from "@/ui/fonts";
import { Tap } from "@/ui/Tap";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useQueuedPhotos } from "../uploadProvider";
import { ActionChip } from "./ActionChip";
import { PhotoOnItsWay } from "./PhotoOnItsWay";
import { photoCount } from "./photoCount";
import { type PhotoSlot, photoSlots } from "./photoSlots";
import { QueuedThumb } from "./QueuedThumb";
import { usePhotoWork } from "./usePhotoWork";

interface Props {
  requestId: string;
  /** What has to be photographed, in this order. */
  kinds: readonly PhotoKind[];
  /** All photos of the request that the server has. */
  photos: readonly RequestPhoto[];
  editable: boolean;
  /**
   * Goes to photoSlots, which sets it against the time a sent arrival photo was taken to write the
   * slot's note.
   */
  arrivedAt?: string | null;
}

/** One place per required photo, filled with the newest of its kind. */
export function RequiredPhotos({ requestId, kinds, photos, editable, arrivedAt }: Props) {
  const queued = useQueuedPhotos(requestId, kinds);
  return (
    <View style={styles.slots}>
      {photoSlots(kinds, photos, queued, arrivedAt).map((slot) => (
        <Slot key={slot.kind} requestId={requestId} slot={slot} editable={editable} />
      ))}
    </View>
  );
}

interface SlotProps {
  requestId: string;
  slot: PhotoSlot;
  editable: boolean;
}

function Slot({ requestId, slot, editable }: SlotProps) {
  const { colors, text } = useTheme();
  // Called once per slot and handed down to Picture, so the buttons and the frame follow the same
  // `add.busy`. A second call inside Picture would have its own `add`, and the frame would not
  // follow the buttons.
  const work = usePhotoWork(requestId, "Он не будет отправлен.");
  // Filled and full are separate. With a limit of 3, one sent photo gives a filled slot that still
  // offers a retake, and the retake is added beside the old photo instead of replacing it. Three
  // that haven't failed make it full, and the buttons give way to the count.
  const { kind, isFilled, isFull, note } = slot;
  const title = PHOTO_KIND_LABELS[kind];
  // Shared by the camera button and the empty frame, so both do the same.
  const take = () => work.add.run({ pick: takePhoto, kind });
  return (
    <View testID={`photo-slot-${kind}`} style={styles.slot}>
      <Text
        // A side is named on one line, so that the pictures stand level.
        maxFontSizeMultiplier={1.5}
        style={[text.body, styles.title, { color: isFilled ? colors.safe : colors.warn }]}
      >
        {isFilled ? `✓ ${title}` : title}
      </Text>
      {note && <Text style={[text.caption, { color: colors.warn }]}>{note}</Text>}
      <Picture slot={slot} work={work} take={editable ? take : undefined} />
      {editable && !isFull && (
        <View style={styles.chips}>
          <ActionChip
            snug={isFilled}
            primary={!isFilled}
            label={isFilled ? "Переснять" : "Снять"}
            spoken={`${isFilled ? "Переснять" : "Снять"}: ${title}`}
            disabled={work.add.busy}
            onPress={take}
          />
          <ActionChip
            snug={isFilled}
            label="Галерея"
            spoken={`Галерея: ${title}`}
            disabled={work.add.busy}
            onPress={() => work.add.run({ pick: pickFromLibrary, kind })}
          />
        </View>
      )}
      {editable && isFull && (
        <Text style={text.caption}>{photoCount(photoLimit(kind), photoLimit(kind), editable)}</Text>
      )}
    </View>
  );
}

interface PictureProps {
  slot: PhotoSlot;
  work: ReturnType<typeof usePhotoWork>;
  take?: () => void;
}

function Picture({ slot, work, take }: PictureProps) {
  const { colors, text } = useTheme();
  const { queued, sent, isNext } = slot;
  // Stands before the early returns because hooks must run in the same order at each render. The
  // list holds one photo at most, hence `open(0)` below.
  const { open, viewer } = usePhotoViewer(sent ? [sent] : []);
  // The order of these checks decides what is seen. During a retake the old photo is still in the
  // slot, so busy has to come first or the placeholder would never show over it.
  if (work.add.busy) return <PhotoOnItsWay style={styles.picture} />;
  // Comes before the sent photo because a queued one is taken as the newer, even when it has
  // failed: its thumb is where it can be retried or discarded.
  if (queued) {
    return (
      <QueuedThumb
        item={queued}
        style={styles.picture}
        onRetry={() => work.retry(queued.id)}
        onDiscard={() => work.discard(queued.id)}
      />
    );
  }
  if (sent) {
    return (
      <>
        <OpenablePhoto label={`${PHOTO_KIND_LABELS[slot.kind]} — открыть фото`} onOpen={() => open(0)}>
          <AuthImage url={sent.url} style={styles.picture} />
        </OpenablePhoto>
        {viewer}
      </>
    );
  }
  // `take` is missing when the request can't be edited, so a read-only slot keeps the thin dashed
  // border even if it is the next empty one.
  const isDue = isNext && take;
  return (
    // The whole frame takes the photo: gloves miss small buttons. Screen readers have the button below.
    <Tap
      aria-hidden
      tabIndex={-1}
      disabled={!take}
      onPress={take}
      style={[
        styles.picture,
        styles.empty,
        { borderColor: isDue ? colors.blaze : colors.warn },
        isDue && { borderWidth: 3, borderStyle: "solid", backgroundColor: `${colors.blaze}22` },
      ]}
    >
      <Text style={[text.secondary, { color: colors.warn }]}>нет фото</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  slots: { flexDirection: "row", flexWrap: "wrap", columnGap: spacing.md, rowGap: spacing.lg },
  slot: { flexGrow: 1, flexBasis: "45%", maxWidth: 240, gap: spacing.xs },
  title: { fontFamily: FONT.bodySemi },
  picture: { width: "100%", aspectRatio: 4 / 3, borderRadius: radius.md },
  empty: { alignItems: "center", justifyContent: "center", borderWidth: 1, borderStyle: "dashed" },
  chips: { flexDirection: "row", flexWrap: "wrap", gap: spacing.xs },
});
