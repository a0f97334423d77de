import type { RequestPhoto } from "@/model/requests/requestDetail";
import { beforeArrivalNote, isArrivalSide, type PhotoKind, photoLimit } from "@/model/requests/requestPhotos";
import type { QueuedPhoto } from "@/sync/uploadQueue";

/** The place of one required photo, with the newest one of its kind. */
export interface PhotoSlot {
  kind: PhotoKind;
  queued?: QueuedPhoto;
  /** The server's photo, unless a newer one waits on the phone. */
  sent?: RequestPhoto;
  isFilled: boolean;
  /** The first empty one: what to photograph now. */
  isNext: boolean;
  /** The request takes no further photo of this kind. A refused one takes no room: it can be retaken. */
  isFull: boolean;
  note: string | null;
}

export function photoSlots(
  kinds: readonly PhotoKind[],
  photos: readonly RequestPhoto[],
  waiting: readonly QueuedPhoto[],
  arrivedAt?: string | null,
): PhotoSlot[] {
  const slots = kinds.map((kind) => {
    const onServer = photos.filter((photo) => photo.kind === kind);
    const onPhone = waiting.filter((photo) => photo.kind === kind);
    const coming = onPhone.filter(({ status }) => status !== "failed");
    const queued = onPhone.at(-1);
    const sent = queued ? undefined : onServer.at(-1);
    return {
      kind,
      queued,
      sent,
      isFilled: Boolean(queued ?? sent),
      isFull: onServer.length + coming.length >= photoLimit(kind),
      note: sent && isArrivalSide(kind) ? beforeArrivalNote(sent.takenAt, arrivedAt) : null,
    };
  });
  const next = slots.find((slot) => !slot.isFilled);
  return slots.map((slot) => ({ ...slot, isNext: slot === next }));
}
