import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import type { ImageSize, ResizeTarget } from "./imageType";

export async function imageSize(uri: string): Promise<ImageSize> {
  const image = await ImageManipulator.manipulate(uri).renderAsync();
  const { width, height } = image;
  image.release();
  return { width, height };
}

/** Writes an image anew as a JPEG, smaller when a target is given. Gives the address of the new file. */
export async function saveAsJpeg(
  uri: string,
  quality: number,
  target: ResizeTarget | null = null,
): Promise<string> {
  const bounds = target && ("width" in target ? { maxWidth: target.width } : { maxHeight: target.height });
  // With bounds the phone never holds the picture in its full size, which cheap phones have no memory for.
  const work = ImageManipulator.manipulate(uri, bounds ?? undefined);
  const image = await (target ? work.resize(target) : work).renderAsync();
  const saved = await image.saveAsync({ format: SaveFormat.JPEG, compress: quality });
  image.release();
  return saved.uri;
}
