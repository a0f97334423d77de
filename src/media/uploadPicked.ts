import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import { photoPart } from "@/core/photoPart";
import { sendEach } from "./sendEach";
import type { PickedPhoto } from "./takePhoto";

/** Sends photos to a server path, one after another. Gives those that failed. */
export const uploadPickedWithRetry = (path: string, photos: readonly PickedPhoto[]) =>
  sendEach(photos, async (photo, user) =>
    api(path, { form: await formOf({}, { file: photoPart(photo) }), user }),
  );

/** Sends photos and gives the number of those that failed. */
export async function uploadPicked(path: string, photos: readonly PickedPhoto[]): Promise<number> {
  return (await uploadPickedWithRetry(path, photos)).length;
}
