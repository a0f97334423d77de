/*
 * Shows a request's work photos in one scrolling row: those the server has, then those still
 * queued on the phone, then a placeholder while a new one is being made. The sent photos come in
 * as a prop and the queued ones from the upload queue, and both together are held against the
 * limit for the kind WORK. The buttons hand a way of picking to usePhotoWork, which puts the
 * result in the queue, so nothing is uploaded from here.
 */
import { useSyncExternalStore } from "react";
import { ScrollView, StyleSheet, Text, View } from "react-native";
import { AuthImage } from "@/media/AuthImage";
import { OpenablePhoto } from "@/media/OpenablePhoto";
import { pickFromLibrary, takePhoto } from "@/media/takePhoto";
import { usePhotoViewer } from "@/media/usePhotoViewer";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import { photoLimit } from "@/model/requests/requestPhotos";
import { uploadSpeed } from "@/sync/uploadSpeed";
import { radius, spacing, useTheme } from "@/ui/theme";
import { useQueuedPhotos, useUploadQueue } from "../uploadProvider";
import { ActionChip } from "./ActionChip";
import { PhotoOnItsWay } from "./PhotoOnItsWay";
import { photoCount } from "./photoCount";
import { QueuedThumb, THUMB_SIZE } from "./QueuedThumb";
import { usePhotoWork } from "./usePhotoWork";

interface Props {
  requestId: string;
  /** The photos of the works that the server has. */
  photos: readonly RequestPhoto[];
  editable: boolean;
}

/** The photos of the works, sent and waiting, with the ways to add one. */
export function PhotoGrid({ requestId, photos, editable }: Props) {
  const { colors, text } = useTheme();
  // Only the queued photos are narrowed to WORK here. The `photos` prop is shown and counted as it
  // comes, so the caller must pass work photos alone.
  const queued = useQueuedPhotos(requestId, ["WORK"]);
  const isSlow = useSlowLink();
  const { add, retry, discard } = usePhotoWork(requestId, "Он не будет отправлен диспетчеру.");
  // The viewer gets the sent photos only, in the order of the row, so the index of a tile is also
  // its index in the viewer. A queued thumb doesn't open: its tap is for sending again.
  const { open, viewer } = usePhotoViewer(photos);
  // Queued photos count whatever their status, failed ones included. With a limit of 8, six sent
  // and two failed make 8, and the buttons go until one is discarded.
  const count = photos.length + queued.length;

  return (
    <View style={styles.grid}>
      {(count > 0 || add.busy) && (
        <ScrollView horizontal contentContainerStyle={styles.row}>
          {photos.map(({ id, url, light }, index) => (
            <OpenablePhoto
              key={id}
              label={`Фото работ, ${index + 1} из ${photos.length} — открыть`}
              onOpen={() => open(index)}
            >
              <AuthImage url={url} style={styles.thumb} />
              {light && (
                <Text
                  style={[text.caption, styles.badge, { color: colors.chalk, backgroundColor: colors.steel }]}
                >
                  полное дошлётся
                </Text>
              )}
            </OpenablePhoto>
          ))}
          {queued.map((item) => (
            <QueuedThumb
              key={item.id}
              item={item}
              onRetry={() => retry(item.id)}
              onDiscard={() => discard(item.id)}
            />
          ))}
          {add.busy && <PhotoOnItsWay style={styles.thumb} />}
        </ScrollView>
      )}
      {isSlow && (queued.length > 0 || photos.some((photo) => photo.light)) && (
        <Text style={[text.caption, { color: colors.warn }]}>
          Слабая связь — фото уходят облегчёнными, полные дошлются сами, когда связь наладится.
        </Text>
      )}
      {editable && count < photoLimit("WORK") && (
        <View style={[styles.row, styles.chips]}>
          <ActionChip
            primary
            label="Снять"
            disabled={add.busy}
            onPress={() => add.run({ pick: takePhoto, kind: "WORK" })}
          />
          <ActionChip
            label="Из галереи"
            disabled={add.busy}
            onPress={() => add.run({ pick: pickFromLibrary, kind: "WORK" })}
          />
        </View>
      )}
      <Text style={text.caption}>{photoCount(count, photoLimit("WORK"), editable)}</Text>
      {viewer}
    </View>
  );
}

/** Follows the queue, because each upload measures the link anew. */
function useSlowLink(): boolean {
  const queue = useUploadQueue();
  // The speed sends no event of its own, so it is read again when the queue reports a change. The
  // snapshot is a plain boolean, so React renders anew only when the answer flips. The subscribe
  // function is a new one at each render, which makes React unsubscribe and subscribe again each
  // time.
  return useSyncExternalStore(
    (listener) => queue.subscribe(listener),
    () => uploadSpeed.isSlow(),
  );
}

const styles = StyleSheet.create({
  grid: { gap: spacing.md },
  row: { flexDirection: "row", gap: spacing.sm },
  chips: { flexWrap: "wrap" },
  thumb: { width: THUMB_SIZE, height: THUMB_SIZE, borderRadius: radius.md },
  badge: { position: "absolute", left: 0, bottom: 0, paddingHorizontal: spacing.xs, fontSize: 11 },
});
