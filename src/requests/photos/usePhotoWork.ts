/*
 * Gives a screen the ways to add, retry and discard a request's photos. A new photo is picked
 * under the note of photoFor, put in the queue and then cleared from temporary storage.
 */
import { useSession } from "@/core/session";
import { ask } from "@/device/dialogs";
import { removeTemporary } from "@/media/removeTemporary";
import { PHOTO_NOT_KEPT, type PickedPhoto } from "@/media/takePhoto";
import type { PhotoKind } from "@/model/requests/requestPhotos";
import { useChange } from "@/ui/useChange";
import { useEnqueuePhoto, useUploadQueue } from "../uploadProvider";
import { photoFor, whileMade } from "./photoUnderWay";

interface NewPhoto {
  pick(): Promise<PickedPhoto | null>;
  kind: PhotoKind;
}

/** What an engineer does with a request's photos. They never go to the server from here, only to the queue. */
export function usePhotoWork(requestId: string, discardText: string) {
  const queue = useUploadQueue();
  const enqueue = useEnqueuePhoto();
  const userId = useSession().user?.id;
  const make = async ({ pick, kind }: NewPhoto) => {
    // Without a user nothing is picked, and a null photo ends the work quietly.
    const photo = userId ? await photoFor({ userId, requestId, kind }, pick) : null;
    if (!photo) return;
    await enqueue(requestId, photo, kind);
    // Comes after the queuing: if that rejects, the temporary file stays and the failure goes on
    // to `add`.
    await removeTemporary(photo.uri);
  };
  // whileMade keeps the promise until the whole of `make` has settled, so photosMade can wait for
  // a photo that isn't queued yet.
  const add = useChange({
    send: (photo: NewPhoto) => whileMade(requestId, make(photo)),
    taken: "onPhone",
    refused: PHOTO_NOT_KEPT,
  });
  const discard = async (id: string) => {
    const question = { title: "Удалить снимок?", text: discardText, yes: "Удалить", no: "Оставить" };
    if (await ask({ ...question, destructive: true })) queue.discard(id);
  };
  return { add, discard, retry: (id: string) => queue.retry(id) };
}
