import { dropVideoCopies, type PickedVideo, prepareVideo, uploadVideo } from "@/media/videos";
import type { DirectTry } from "@/sync/fieldVideos";
import { localId } from "@/sync/localId";
import { canSendVideoNow, enqueueVideo, phoneVideos, videoCheck } from "@/sync/phoneVideos";
import { isPhotoRefusal } from "@/sync/photoSending";
import { pauseAfter } from "@/sync/videoQueue";
import { formStore } from "@/ui/formStore";

/** How a recording ended: on the server, or on the phone until there is a network or Wi-Fi. */
export type VideoOutcome = "sent" | "queued" | "wifi";

interface UnderWay {
  requestId: string;
  userId: string;
  status: string;
}

/** How far the videos are that were just taken, by their ids. Whoever leaves the card finds them there again. */
export const videosUnderWay = formStore<Record<string, UnderWay | undefined>>({});

const percent = (part: number) => `${Math.round(part * 100)} %`;

/** Sends a recording at once, or keeps it for later. Fails when it is too large or the server refuses it. */
export async function addVideo(
  requestId: string,
  userId: string,
  picked: PickedVideo,
): Promise<VideoOutcome> {
  // The same for every try, so that the server takes the recording once.
  const id = localId();
  const tellStatus = (status: string) => videosUnderWay.fill({ [id]: { requestId, userId, status } });
  let ready: PickedVideo | null = null;
  try {
    tellStatus("Сжимаем видео…");
    ready = await prepareVideo(picked, (part) => tellStatus(`Сжимаем видео — ${percent(part)}`));
    const video = ready;
    const keep = (direct: DirectTry) => enqueueVideo(userId, requestId, video, { id, ...direct });
    if (!(await canSendVideoNow())) {
      await keep({});
      return "wifi";
    }
    tellStatus("Отправляем видео…");
    // That may take longer than the app of a cheap phone lives.
    const isKept = await keep({ held: true }).then(
      () => true,
      () => false,
    );
    const onProgress = (part: number) => tellStatus(`Отправляем видео — ${percent(part)}`);
    const check = videoCheck(requestId, userId);
    const failure = await uploadVideo(requestId, video, { key: id, userId, onProgress, check }).then(
      () => null,
      (error: unknown) => ({ error }),
    );
    if (!failure || isPhotoRefusal(failure.error)) {
      phoneVideos.queue.settle(id);
      if (failure) throw failure.error;
      return "sent";
    }
    const pause = pauseAfter(failure.error);
    if (isKept) phoneVideos.queue.release(id, pause);
    else await keep(pause);
    return "queued";
  } finally {
    await dropVideoCopies(picked, ready);
    videosUnderWay.fill({ [id]: undefined });
  }
}
