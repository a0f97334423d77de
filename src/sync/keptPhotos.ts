import type { Surroundings } from "@/core/outbox";
import { photoPart } from "@/core/photoPart";
import type { FilePart } from "@/device/diskType";

/** A photo in a folder of the app. The file that the camera gives is temporary. */
export interface KeptPhoto {
  uri: string;
  mimeType: string;
}

type Files = Surroundings["files"];

/** Copies a photo into a folder of the app. Fails when it can't be written there. */
export async function keepCopy(
  files: Files,
  folderName: string,
  name: string,
  { uri, mimeType }: KeptPhoto,
): Promise<KeptPhoto> {
  const folder = files.documentDir(folderName);
  const copy = `${folder}${name}${mimeType === "image/png" ? ".png" : ".jpg"}`;
  await files.makeFolder(folder);
  await files.copyFile(uri, copy);
  return { uri: copy, mimeType };
}

export function removeCopies(files: Files, photos: readonly (KeptPhoto | null)[]): void {
  for (const photo of photos) if (photo) files.removeFile(photo.uri).catch(() => {});
}

/** The photos as a form carries them. An item whose picture is gone would hold up all that follow. */
export async function partsOf(files: Files, photos: readonly (KeptPhoto | null)[]): Promise<FilePart[]> {
  const parts: FilePart[] = [];
  for (const photo of photos) if (photo && (await files.fileExists(photo.uri))) parts.push(photoPart(photo));
  return parts;
}
