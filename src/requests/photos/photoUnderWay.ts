import { documentFile, readJson, removeFile, writeText } from "@/device/files";
import { type PickedPhoto, recoverPhoto, removeTemporary } from "@/media/takePhoto";
import type { PhotoKind } from "@/model/requests/requestPhotos";

// A phone short of memory ends the app while its camera is open, and would do so at every photo. What the photo was
// for stands in a file meanwhile, so that the next start can take it in.

interface Purpose {
  userId: string;
  requestId: string;
  kind: PhotoKind;
}

const file = () => documentFile("photo-under-way.json");
const forget = () => removeFile(file()).catch(() => {});

/** Lets the user take or pick a photo for this purpose. */
export async function photoFor(
  purpose: Purpose,
  pick: () => Promise<PickedPhoto | null>,
): Promise<PickedPhoto | null> {
  await writeText(file(), JSON.stringify(purpose)).catch(() => {});
  try {
    return await pick();
  } finally {
    await forget();
  }
}

/** Takes in the photo that the last run of the app did not live to see, if there is one and it is this user's. */
export async function recoverLostPhoto(
  userId: string,
  enqueue: (requestId: string, photo: PickedPhoto, kind: PhotoKind) => Promise<void>,
): Promise<void> {
  const purpose = (await readJson(file())) as Purpose | null;
  if (purpose?.userId !== userId) return;
  const photo = await recoverPhoto().catch(() => null);
  if (photo) {
    await enqueue(purpose.requestId, photo, purpose.kind);
    await removeTemporary(photo.uri);
  }
  await forget();
}
