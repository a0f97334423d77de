import { ApiError } from "@/core/errors";
import { localId } from "@/sync/localId";
import { canSendVideoNow, enqueueVideo } from "@/sync/phoneVideos";
import { isPhotoRefusal } from "@/sync/photoSending";
import { afterRefusal } from "@/sync/videoQueue";
import { dropVideoCopies, type PickedVideo, prepareVideo, uploadVideo } from "./videos";

/** How a recording ended: on the server, or on the phone until there is a network or Wi-Fi. */
export type VideoOutcome = "sent" | "queued" | "wifi";

const percent = (part: number) => `${Math.round(part * 100)} %`;

/** Sends a recording at once, or keeps it for later. Fails when it is too large or the server refuses it. */
export async function addVideo(
  requestId: string,
  userId: string,
  picked: PickedVideo,
  tellStatus: (status: string) => void,
): Promise<VideoOutcome> {
  // The same for every try, so that the server takes the recording once.
  const id = localId();
  let ready: PickedVideo | null = null;
  try {
    tellStatus("Сжимаем видео…");
    ready = await prepareVideo(picked, (part) => tellStatus(`Сжимаем видео — ${percent(part)}`));
    if (!(await canSendVideoNow())) {
      await enqueueVideo(userId, requestId, ready, { id });
      return "wifi";
    }
    tellStatus("Отправляем видео…");
    const onProgress = (part: number) => tellStatus(`Отправляем видео — ${percent(part)}`);
    try {
      await uploadVideo(requestId, ready, { key: id, userId, onProgress });
      return "sent";
    } catch (failure) {
      if (failure instanceof ApiError && isPhotoRefusal(failure)) throw failure;
      await enqueueVideo(userId, requestId, ready, { id, notBefore: afterRefusal(failure) });
      return "queued";
    }
  } finally {
    await dropVideoCopies(picked, ready);
  }
}
