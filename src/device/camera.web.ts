/*
 * Answers the camera and gallery calls with files picked in the browser. A picked file goes
 * through `keepBlob`, and callers get the address that this gives; going back without a file gives
 * null.
 */
import { chooseFile } from "./chooseFile.web";
import { imageSize, keepBlob } from "./images.web";
import type { PickedImage } from "./imageType";
import type { PickedVideoFile } from "./videoType";

// A browser asks for no permission before it opens its file chooser, which stands in for both.
export const allowCamera = async () => true;
export const allowGallery = async () => true;
export const openCamera = () => chooseImage();
export const openGallery = () => chooseImage();
export const recordVideo = () => chooseVideo();

export async function chooseVideo(): Promise<PickedVideoFile | null> {
  const file = await chooseFile("video/*");
  return file && { uri: await keepBlob(file, "mp4"), fileName: file.name, fileSize: file.size };
}

export const lostImage = async () => null;

async function chooseImage(): Promise<PickedImage | null> {
  const file = await chooseFile("image/*");
  if (!file) return null;
  // Whatever isn't PNG gets the ending jpg; `mimeType` still carries the type that the browser
  // reported.
  const uri = await keepBlob(file, file.type === "image/png" ? "png" : "jpg");
  // An image that can't be measured is still handed over, with 0 by 0 as its size.
  const size = await imageSize(uri).catch(() => ({ width: 0, height: 0 }));
  return { ...size, uri, fileName: file.name, mimeType: file.type };
}
