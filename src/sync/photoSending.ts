import { type api, FIRST_FULL_TIMEOUT_MS } from "@/core/api";
import { at } from "@/core/at";
import {
  ApiError,
  heldFor,
  isTemporaryError,
  isUnsent,
  NoResponseError,
  StrangerError,
  statusOf,
} from "@/core/errors";
import { photoPart } from "@/core/photoPart";
import type { RequestPhoto } from "@/model/requests/requestDetail";
import type { QueueFiles } from "./queueStorage";
import type { NeedPhoto, PhotoUpgrade } from "./upgradeQueue";
import type { QueuedPhoto } from "./uploadQueue";
import type { UploadSpeed } from "./uploadSpeed";

/** Whether the server refused a photo for good. What its user can settle is no refusal: the photo waits for him. */
export function isPhotoRefusal(error: unknown): boolean {
  return error instanceof ApiError && !isTemporaryError(error) && error.status !== 401 && !heldFor(error);
}

/**
 * Whether the phone may give up the photo for this refusal. One without a reason may come from a filter on the way, and
 * costs nobody his photo, unless the file is too large.
 */
export function isFinalRefusal(error: unknown): boolean {
  return isPhotoRefusal(error) && (!(error as ApiError).isUnexplained || statusOf(error) === 413);
}

/**
 * What a call has made on the server. An answer without its id came from somebody else, a moment before the platform was
 * back and could be asked: the next try tells.
 */
export function madeRecord<T extends { id: string }>(answer: T | null | undefined): T {
  if (!answer?.id) throw new StrangerError();
  return answer;
}

/** Adds a photo to a part need. The server takes it once, by its id. */
export async function sendNeedPhoto(
  { api, files }: Pick<Surroundings, "api" | "files">,
  { id, needId, uri, userId }: NeedPhoto,
): Promise<void> {
  const form = new FormData();
  await files.appendFile(form, "file", photoPart({ uri }));
  await api(at("part-needs", needId, "photos"), { form, idempotencyKey: id, user: userId });
}

interface Surroundings {
  api: typeof api;
  files: QueueFiles;
  /** A smaller copy of a photo, or nothing when none can be made. */
  lightCopy: (uri: string) => Promise<string | null>;
  speed: UploadSpeed;
  now: () => number;
}

interface Uploaded {
  /** The server's record. */
  record: RequestPhoto;
  /** Whether the full-size file went. */
  full: boolean;
  /** Whether the server holds only a light copy. */
  light: boolean;
}

/** Gives the ways in which photo files go to the server; each try also measures the link. */
export function photoSender({ api, files, lightCopy, speed, now }: Surroundings) {
  async function timed<T>(uri: string, call: () => Promise<T>): Promise<T> {
    const bytes = await files.fileSize(uri);
    const start = now();
    try {
      const answer = await call();
      speed.record(bytes, now() - start);
      return answer;
    } catch (error) {
      const hasAnswer = error instanceof ApiError || error instanceof StrangerError;
      if (!hasAnswer && !isUnsent(error)) speed.recordFailure();
      throw error;
    }
  }

  async function post(photo: QueuedPhoto, uri: string, isLight: boolean, timeoutMs?: number) {
    const form = new FormData();
    await files.appendFile(
      form,
      "file",
      photoPart({ uri, mimeType: isLight ? "image/jpeg" : photo.mimeType }),
    );
    form.append("takenAt", photo.takenAt);
    if (photo.kind && photo.kind !== "WORK") form.append("kind", photo.kind);
    if (isLight) form.append("light", "1");
    const options = { form, idempotencyKey: photo.id, user: photo.userId, timeoutMs, check: madeRecord };
    const path = at("requests", photo.requestId, "photos");
    return timed(uri, () => api<RequestPhoto>(path, options));
  }

  // Making a light copy costs a cheap phone seconds and battery, so it serves all tries of its photo.
  const copies = new Map<string, string>();

  async function lightCopyOf({ id, uri }: QueuedPhoto): Promise<string | null> {
    const known = copies.get(id);
    if (known && (await files.fileExists(known).catch(() => false))) return known;
    const copy = await lightCopy(uri);
    if (copy) copies.set(id, copy);
    return copy;
  }

  async function postLight(photo: QueuedPhoto): Promise<Uploaded | null> {
    const copy = await lightCopyOf(photo);
    return copy ? { record: await post(photo, copy, true), full: false, light: true } : null;
  }

  async function postFull(photo: QueuedPhoto): Promise<Uploaded> {
    const timeoutMs = speed.value() === null ? FIRST_FULL_TIMEOUT_MS : undefined;
    const record = await post(photo, photo.uri, false, timeoutMs);
    // An earlier try may have brought a light copy whose answer was lost: the server then answers as it did then.
    return { record, full: true, light: record.light };
  }

  return {
    /** Sends a photo for the first time: on a slow link as a light copy. */
    async upload(photo: QueuedPhoto): Promise<Uploaded> {
      const sent = speed.isSlow() ? await postLight(photo) : null;
      if (sent) return sent;
      try {
        return await postFull(photo);
      } catch (error) {
        const light = error instanceof NoResponseError ? await postLight(photo) : null;
        if (!light) throw error;
        return light;
      }
    },

    /** Clears away what a photo that has left the queue no longer needs. */
    forget(id: string): void {
      const copy = copies.get(id);
      copies.delete(id);
      if (copy) files.removeFile(copy).catch(() => {});
    },

    /** Puts the full-size file in the place of a light copy. */
    async replace({ uri, requestId, photoId, userId }: Exclude<PhotoUpgrade, NeedPhoto>): Promise<void> {
      const form = new FormData();
      await files.appendFile(form, "file", photoPart({ uri }));
      const options = { method: "PUT", form, user: userId };
      await timed(uri, () => api(at("requests", requestId, "photos", photoId), options));
    },
  };
}
