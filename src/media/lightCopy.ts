import { imageSize, saveAsJpeg } from "@/device/images";
import { LIGHT_MAX_DIMENSION, LIGHT_QUALITY, shrinkTo } from "./photoSizes";

/** Makes a small copy of a photo for a slow link, or gives null when that fails. The caller deletes the copy. */
export async function lightCopy(uri: string): Promise<string | null> {
  try {
    const { width, height } = await imageSize(uri);
    return await saveAsJpeg(uri, LIGHT_QUALITY, shrinkTo(width, height, LIGHT_MAX_DIMENSION));
  } catch {
    return null;
  }
}
