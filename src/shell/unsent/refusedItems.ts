/*
 * Turns refused steps, photos and videos into entries with lines to read and ways out. The rules
 * in refusedRules supply the grouping and the lines; here each entry gets its buttons, and those
 * for photos and videos call retry or discard on the queue handed in. Where the user may still
 * open the request, the link to it comes first.
 */
import { requestPath } from "@/model/requests/requestLinks";
import { refusedStepWays } from "@/requests/steps/dismissStep";
import type { ActionQueue } from "@/sync/actionQueue";
import type { QueuedAction } from "@/sync/queuedAction";
import type { RefusedItem, WayOut } from "@/sync/refusedItem";
import type { QueuedPhoto, UploadQueue } from "@/sync/uploadQueue";
import type { QueuedVideo, VideoQueue } from "@/sync/videoQueue";
import type { Listed } from "@/sync/workQueue";
import { type Refused, refusedPhotos, refusedSteps, refusedVideos } from "./refusedRules";

/**
 * Returns a list so that callers can spread it: an unlisted request adds no button rather than an
 * empty one.
 */
const openRequest = ({ isListed, requestId }: Refused): WayOut[] =>
  isListed ? [{ text: "Открыть заявку", to: requestPath(requestId) }] : [];

const beforeDeleting = (title: string, text: string) => ({
  title,
  text,
  yes: "Удалить",
  no: "Оставить",
  destructive: true,
});

export function refusedStepItems(queue: ActionQueue, steps: QueuedAction[], listed: Listed): RefusedItem[] {
  return refusedSteps(steps, listed).map((refused) => {
    const { key, lines, step, isListed } = refused;
    // The ways out of a step depend on the step itself and on whether its request is listed, so
    // they are chosen elsewhere, unlike the fixed pair for photos and videos.
    const ways = [...openRequest(refused), ...refusedStepWays(step, queue, isListed)];
    return { key, testID: `refused-${step.code}`, lines, ways };
  });
}

export function refusedPhotoItems(queue: UploadQueue, all: QueuedPhoto[], listed: Listed): RefusedItem[] {
  return refusedPhotos(all, listed).map((refused) => {
    const { key, lines, photos } = refused;
    // One button acts on the whole group: each wraps a call for one id into a press that runs it
    // for every photo of the entry. The group is an array of its own, filtered out by
    // refusedPhotos, so the loop does not walk the queue's list while items are retried or
    // discarded.
    const each = (act: (id: string) => void) => () => {
      for (const { id } of photos) act(id);
    };
    const question =
      photos.length > 1
        ? beforeDeleting("Удалить снимки?", "Они не будут отправлены.")
        : beforeDeleting("Удалить снимок?", "Он не будет отправлен.");
    return {
      key,
      testID: "refused-photos",
      lines,
      photos: photos.map(({ uri }) => uri),
      ways: [
        ...openRequest(refused),
        { text: "Отправить снова", press: each((id) => queue.retry(id)) },
        {
          text: "Удалить",
          ask: question,
          press: each((id) => queue.discard(id)),
        },
      ],
    };
  });
}

export function refusedVideoItems(queue: VideoQueue, videos: QueuedVideo[], listed: Listed): RefusedItem[] {
  return refusedVideos(videos, listed).map((refused) => {
    const { key, lines, video } = refused;
    const ask = beforeDeleting("Удалить видео?", "Оно не будет отправлено.");
    // Each video has an entry of its own, so a press needs just the one id.
    const ways = [
      ...openRequest(refused),
      { text: "Отправить снова", press: () => queue.retry(video.id) },
      { text: "Удалить", ask, press: () => queue.discard(video.id) },
    ];
    return { key, testID: "refused-video", lines, ways };
  });
}
