import { cacheFile, isInside, removeFile } from "@/device/files";

/** Deletes a photo's file once it isn't needed. Photos in the gallery itself are never touched. */
export async function removeTemporary(uri: string | undefined): Promise<void> {
  if (uri && isInside(uri, cacheFile(""))) await removeFile(uri).catch(() => {});
}
