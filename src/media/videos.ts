import { at } from "@/core/at";
import { ApiError, heldFor, isTurnedAway, StrangerError } from "@/core/errors";
import { platformError } from "@/core/http";
import { signedUpload } from "@/core/uploadFiles";
import { allowCamera, allowGallery, chooseVideo, recordVideo } from "@/device/camera";
import { tell } from "@/device/dialogs";
import { cacheEntries, cacheFile, isInside, removeFile } from "@/device/files";
import { compressVideo, posterOf } from "@/device/videos";
import { REPAIR_VIDEO_MAX_BYTES, REPAIR_VIDEO_POSTER_MAX_BYTES } from "@/model/requests/archiveKinds";

/** A video on the phone before it is sent. A size that is not known is 0. */
export interface PickedVideo {
  uri: string;
  name: string;
  size: number;
}

const MIB = 1024 * 1024;
const COMPRESSED_ABOVE = 15 * MIB;

/** Takes one video. Gives null when the user goes back or gives no access. */
export async function pickVideo(fromCamera: boolean): Promise<PickedVideo | null> {
  if (!(await (fromCamera ? allowCamera() : allowGallery()))) {
    const title = fromCamera ? "Нет доступа к камере" : "Нет доступа к галерее";
    await tell(title, "Разрешите это приложению в настройках телефона.");
    return null;
  }
  const file = await (fromCamera ? recordVideo() : chooseVideo());
  return (
    file && { uri: file.uri, name: file.fileName ?? `video-${Date.now()}.mp4`, size: file.fileSize ?? 0 }
  );
}

/** A failure whose message says what the user can do. */
export class VideoError extends Error {}

/** Makes a large video smaller where the phone can, and refuses one that stays too large. */
export async function prepareVideo(
  video: PickedVideo,
  onProgress: (part: number) => void,
): Promise<PickedVideo> {
  const isSmall = video.size > 0 && video.size <= COMPRESSED_ABOVE;
  const made = isSmall ? null : await compressVideo(video.uri, (part) => onProgress(Math.min(part, 1)));
  const ready = made ? { ...made, name: `${video.name.replace(/\.[^.]*$/, "")}.mp4` } : video;
  if (ready.size <= REPAIR_VIDEO_MAX_BYTES) return ready;
  if (made) await removeFile(made.uri).catch(() => {});
  throw new VideoError(`Видео ${Math.round(ready.size / MIB)} МБ — больше 100 МБ. Снимите короче`);
}

interface Sending {
  /** The server takes one recording once under this key. */
  key: string;
  /** Whose video it is. */
  userId: string;
  onProgress?(part: number): void;
  /** Fails when the answer leaves in doubt that the server has the video, and it has not. */
  check?(answer: unknown): unknown;
}

/** Completes when the server has the video. */
export async function uploadVideo(
  requestId: string,
  { uri, name }: Pick<PickedVideo, "uri" | "name">,
  { key, userId, ...sending }: Sending,
): Promise<void> {
  const poster = await posterOf(uri).catch(() => null);
  try {
    const answer = await signedUpload(at("requests", requestId, "repair-videos"), {
      headers: { "X-Client": "mobile", "Idempotency-Key": key },
      files: {
        file: { uri, name, type: "video/mp4" },
        ...(poster &&
          poster.size <= REPAIR_VIDEO_POSTER_MAX_BYTES && {
            poster: { uri: poster.uri, name: "poster.jpg", type: "image/jpeg" },
          }),
      },
      user: userId,
      ...sending,
    }).catch((failure: unknown) => {
      if (isTurnedAway(failure) || heldFor(failure) || failure instanceof StrangerError) throw failure;
      throw new VideoError("Нет связи — видео не ушло. Повторите, когда появится сеть");
    });
    if (answer.status < 200 || answer.status >= 300) throw await refusalOf(answer);
  } finally {
    if (poster) await removeFile(poster.uri).catch(() => {});
  }
}

async function refusalOf({ status, text }: { status: number; text: string }): Promise<Error> {
  const error = await platformError(new Response(text));
  if (error) return new ApiError(status, error);
  return Object.assign(new VideoError(`Сервер не принял видео (${status}). Повторите позже`), { status });
}

/** Deletes picked and compressed files; what the queue keeps stays. */
export async function dropVideoCopies(...videos: (PickedVideo | null)[]): Promise<void> {
  const uris = new Set(videos.flatMap((video) => (video ? [video.uri] : [])));
  const temporary = [...uris].filter((uri) => isInside(uri, cacheFile("")));
  await Promise.allSettled(temporary.map(removeFile));
}

const POSTER_STALE_MS = 6 * 60 * 60_000;

/** What the work on a video left behind when the app ended in the middle, long ago. */
export function stalePosterNames(names: readonly string[], now: number): string[] {
  return names.filter((name) => {
    const [, poster, video] = /^(?:repair-poster-(\d+)\.jpg|repair-video-(\d+)\.mp4)$/.exec(name) ?? [];
    const madeAt = poster ?? video;
    return madeAt !== undefined && Number(madeAt) < now - POSTER_STALE_MS;
  });
}

export async function sweepStalePosters(now: number): Promise<void> {
  const names = await cacheEntries().catch(() => []);
  await Promise.allSettled(stalePosterNames(names, now).map((name) => removeFile(cacheFile(name))));
}
