import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/sync/photoPart";
import { sendEach } from "./sendEach";
import type { PickedPhoto } from "./takePhoto";

/** Sends photos to a server path, one after another. Gives those that failed. */
export const uploadPickedWithRetry = (path: string, photos: readonly PickedPhoto[]) =>
  sendEach(photos, async ({ uri, mimeType }, user) =>
    api(path, { form: await formOf({}, { file: photoPart(uri, mimeType) }), user }),
  );

/** Sends photos and gives the number of those that failed. */
export async function uploadPicked(path: string, photos: readonly PickedPhoto[]): Promise<number> {
  return (await uploadPickedWithRetry(path, photos)).length;
}
