import { allowCamera, allowGallery, lostImage, openCamera, openGallery } from "@/device/camera";
import { tell } from "@/device/dialogs";
import { saveAsJpeg } from "@/device/images";
import type { PickedImage } from "@/device/imageType";
import { PHOTO_MAX_DIMENSION, PHOTO_QUALITY, shrinkTo } from "./photoSizes";
import { removeTemporary } from "./removeTemporary";

/** A photo on the phone before it is sent. Its file is temporary: who keeps the photo makes a copy. */
export interface PickedPhoto {
  uri: string;
  mimeType: "image/jpeg" | "image/png";
  /** When the camera or the gallery gave it. */
  takenAt: string;
}

/** Title and text of what the user is told when a photo could not be taken in. */
export const PHOTO_NOT_KEPT = [
  "Снимок не сохранён",
  "Не удалось сохранить фотографию на телефоне. Проверьте свободную память и снимите ещё раз.",
] as const;

/** Takes one photo. Gives null when the user goes back or gives no access. */
export async function takePhoto(maxDimension = PHOTO_MAX_DIMENSION): Promise<PickedPhoto | null> {
  if (await allowCamera()) return sized(await openCamera(), maxDimension);
  await tell(
    "Нет доступа к камере",
    "Разрешите приложению снимать в настройках телефона — без фотографии заявку закрыть нельзя.",
  );
  return null;
}

/** Takes one photo from the gallery, under the same rules. */
export async function pickFromLibrary(maxDimension = PHOTO_MAX_DIMENSION): Promise<PickedPhoto | null> {
  if (await allowGallery()) return sized(await openGallery(), maxDimension);
  await tell("Нет доступа к галерее", "Разрешите приложению читать фотографии в настройках телефона.");
  return null;
}

/** The photo that the phone ended the app for while its camera or gallery was open. */
export async function recoverPhoto(): Promise<PickedPhoto | null> {
  return sized(await lostImage(), PHOTO_MAX_DIMENSION);
}

async function sized(image: PickedImage | null, maxDimension: number): Promise<PickedPhoto | null> {
  if (!image) return null;
  const takenAt = new Date().toISOString();
  const target = shrinkTo(image.width, image.height, maxDimension);
  // The server knows two formats. A picture of another one would go there under a wrong name.
  const isForeign = !!image.mimeType && !isPhotoType(image.mimeType);
  const jpeg =
    target || isForeign ? await saveAsJpeg(image.uri, PHOTO_QUALITY, target).catch(() => null) : null;
  if (!jpeg) return { uri: image.uri, mimeType: typeOf(image), takenAt };
  await removeTemporary(image.uri);
  return { uri: jpeg, mimeType: "image/jpeg", takenAt };
}

function isPhotoType(type: string | undefined): type is PickedPhoto["mimeType"] {
  return type === "image/jpeg" || type === "image/png";
}

function typeOf({ mimeType, fileName, uri }: PickedImage): PickedPhoto["mimeType"] {
  if (isPhotoType(mimeType)) return mimeType;
  return /\.png$/i.test(fileName ?? uri) ? "image/png" : "image/jpeg";
}
