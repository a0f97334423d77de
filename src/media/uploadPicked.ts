import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import { onceMore } from "@/core/onceMore";
import { photoPart } from "@/core/photoPart";
import { newIdempotencyKey } from "@/model/server/ids";
import { removeTemporary } from "./removeTemporary";
import { sendEach } from "./sendEach";
import type { PickedPhoto } from "./takePhoto";

interface PhotoOptions {
  /** What goes along with the file. */
  fields?: Record<string, string>;
  /** The file's, instead of its own. */
  name?: string;
  user?: string | undefined;
}

/** A photo that is sent once more keeps its key, so that the server does not keep it twice. */
const keys = new WeakMap<PickedPhoto, string>();

export async function sendPhoto<Answer = unknown>(
  path: string,
  photo: PickedPhoto,
  options: PhotoOptions = {},
): Promise<Answer> {
  const { fields = {}, name, user } = options;
  const idempotencyKey = keys.get(photo) ?? newIdempotencyKey();
  keys.set(photo, idempotencyKey);
  const answer = await onceMore(async () =>
    api<Answer>(path, { form: await formOf(fields, { file: photoPart(photo, name) }), user, idempotencyKey }),
  );
  await removeTemporary(photo.uri);
  return answer;
}

/** Sends photos to a server path, one after another. Gives those that failed. */
export const uploadPickedWithRetry = (path: string, photos: readonly PickedPhoto[], user?: string) =>
  sendEach(photos, (photo, sender) => sendPhoto(path, photo, { user: sender }), user);

/** Sends photos and gives the number of those that failed. */
export async function uploadPicked(
  path: string,
  photos: readonly PickedPhoto[],
  user?: string,
): Promise<number> {
  return (await uploadPickedWithRetry(path, photos, user)).length;
}
