import { cacheFile, fileSize, moveFile } from "@/device/files";
import { imageSize, saveAsJpeg } from "@/device/images";
import { LIGHT_MAX_DIMENSION, LIGHT_QUALITY, shrinkTo } from "./photoSizes";

/** Makes a small copy of a photo for a slow link, or gives null when that fails. The caller deletes the copy. */
export async function lightCopy(uri: string): Promise<string | null> {
  // Under this name it is found again after a restart, and cleared away with the cache otherwise.
  const copy = cacheFile(`light-${uri.split("/").pop()}`);
  try {
    if (await fileSize(copy)) return copy;
    const { width, height } = await imageSize(uri);
    const made = await saveAsJpeg(uri, LIGHT_QUALITY, shrinkTo(width, height, LIGHT_MAX_DIMENSION));
    await moveFile(made, copy);
    return copy;
  } catch {
    return null;
  }
}
