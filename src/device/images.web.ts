/*
 * Measures pictures in the browser and writes them anew as JPEG files in the cache folder. Both
 * jobs first decode the whole picture into a bitmap; saving then draws it scaled onto a canvas off
 * screen and stores the result under a fresh name.
 */
import { newUuid } from "@/model/server/ids";
import { cacheFile, copyFile, viewableFile } from "./files";
import type { ImageSize, ResizeTarget } from "./imageType";

async function load(uri: string): Promise<ImageBitmap> {
  const file = await fetch(await viewableFile(uri));
  return createImageBitmap(await file.blob());
}

export async function imageSize(uri: string): Promise<ImageSize> {
  const { width, height } = await load(uri);
  return { width, height };
}

export async function saveAsJpeg(
  uri: string,
  quality: number,
  target: ResizeTarget | null = null,
): Promise<string> {
  const image = await load(uri);
  const scale = scaleOf(image, target);
  const canvas = new OffscreenCanvas(Math.round(image.width * scale), Math.round(image.height * scale));
  canvas.getContext("2d")?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return keepBlob(await canvas.convertToBlob({ type: "image/jpeg", quality }), "jpg");
}

function scaleOf({ width, height }: ImageSize, target: ResizeTarget | null): number {
  if (!target) return 1;
  // For a picture of 1600 by 1200, a target width of 800 gives 0.5, thus 800 by 600.
  return "width" in target ? target.width / width : target.height / height;
}

/** Puts a file of the browser among the app's temporary files. */
export async function keepBlob(blob: Blob, ending: string): Promise<string> {
  const uri = cacheFile(`image-${newUuid()}.${ending}`);
  const address = URL.createObjectURL(blob);
  await copyFile(address, uri);
  // Only after the awaited copy, which needs the address to reach the blob.
  URL.revokeObjectURL(address);
  return uri;
}
