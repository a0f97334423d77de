import { documentFile, readJson, removeFile, writeText } from "@/device/files";
import { removeTemporary } from "@/media/removeTemporary";
import { type PickedPhoto, recoverPhoto } from "@/media/takePhoto";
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

const making = new Map<string, Set<Promise<unknown>>>();
/** A cheap phone needs a few seconds for a photo. */
const LONGEST_MAKING_MS = 10_000;

/** A photo is made smaller and kept: until then no queue knows of it. */
export function whileMade<T>(requestId: string, work: Promise<T>): Promise<T> {
  const all = making.get(requestId) ?? new Set();
  making.set(requestId, all.add(work));
  return work.finally(() => all.delete(work));
}

/** Waits for the photos of a request that are just being made. */
export async function photosMade(requestId: string): Promise<void> {
  const tooLong = new Promise((over) => setTimeout(over, LONGEST_MAKING_MS));
  await Promise.race([Promise.allSettled(making.get(requestId) ?? []), tooLong]);
  // One that never ends is waited for once.
  making.delete(requestId);
}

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
