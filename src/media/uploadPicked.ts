import { api } from "@/core/api";
import { formOf } from "@/core/formOf";
import { signedInUserId } from "@/core/tokens";
import { photoPart } from "@/sync/photoPart";
import type { PickedPhoto } from "./takePhoto";

/** Sends photos to a server path, one after another. Gives those that failed. */
export async function uploadPickedWithRetry(
  path: string,
  photos: readonly PickedPhoto[],
): Promise<PickedPhoto[]> {
  // The phone's next user does not send them under his name.
  const user = signedInUserId() ?? undefined;
  const failed: PickedPhoto[] = [];
  for (const photo of photos) {
    try {
      const form = await formOf({}, { file: photoPart(photo.uri, photo.mimeType) });
      await api(path, { form, user });
    } catch {
      failed.push(photo);
    }
  }
  return failed;
}

/** Sends photos and gives the number of those that failed. */
export async function uploadPicked(path: string, photos: readonly PickedPhoto[]): Promise<number> {
  return (await uploadPickedWithRetry(path, photos)).length;
}
