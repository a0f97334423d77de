import type { RequestListItem } from "@/model/requests/requestList";
import { dots, plural } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { stepContent } from "@/requests/steps/stepContent";
import { QUEUED_LABELS, type QueuedAction } from "@/sync/queuedAction";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import type { QueuedVideo } from "@/sync/videoQueue";
import type { Line } from "@/ui/Lines";

type Listed = Pick<RequestListItem, "id" | "number">;

/** What the server said no to, as its user reads it on the home. */
export interface Refused {
  key: string;
  lines: Line[];
  requestId: string;
  /** Whether the request is still the user's to open; without its list, he may try. */
  isListed: boolean;
}
type RefusedStep = Refused & { step: QueuedAction };
type RefusedVideo = Refused & { video: QueuedVideo };
type RefusedPhotos = Refused & { photos: QueuedPhoto[] };

const isOn = (listed: readonly Listed[] | undefined, requestId: string) =>
  listed?.some(({ id }) => id === requestId) ?? true;

export function refusedSteps(
  steps: readonly QueuedAction[],
  listed: readonly Listed[] | undefined,
): RefusedStep[] {
  return steps.map((step) => ({
    key: step.id,
    step,
    requestId: step.requestId,
    isListed: isOn(listed, step.requestId),
    lines: [
      { text: dots(step.requestNumber, `«${QUEUED_LABELS[step.code]}»`), tone: "crit" },
      step.error,
      // The request may be somebody else's by now: then this is the only place where it can be read.
      ...stepContent(step),
    ],
  }));
}

export function refusedVideos(
  videos: readonly QueuedVideo[],
  listed: readonly Listed[] | undefined,
): RefusedVideo[] {
  return videos.map((video) => {
    const { id, requestId, queuedAt, error } = video;
    const number = listed?.find((request) => request.id === requestId)?.number;
    return {
      key: id,
      video,
      requestId,
      isListed: isOn(listed, requestId),
      lines: [{ text: dots(number, `Видео от ${formatDateTime(queuedAt)}`), tone: "crit" }, error],
    };
  });
}

/** One entry for all photos of a request that were refused for the same reason. */
export function refusedPhotos(
  photos: readonly QueuedPhoto[],
  listed: readonly Listed[] | undefined,
): RefusedPhotos[] {
  const keyOf = ({ requestId, error }: QueuedPhoto) => `${requestId} ${error}`;
  return [...new Set(photos.map(keyOf))].map((key) => {
    const group = photos.filter((photo) => keyOf(photo) === key);
    const { requestId, requestNumber, error } = group[0] as QueuedPhoto;
    const number = requestNumber ?? listed?.find(({ id }) => id === requestId)?.number;
    const count = `${group.length} ${plural(group.length, "снимок", "снимка", "снимков")}`;
    return {
      key,
      photos: group,
      requestId,
      isListed: isOn(listed, requestId),
      lines: [{ text: dots(number, count), tone: "crit" }, error],
    };
  });
}
