import * as Picker from "expo-image-picker";
import type { PickedImage } from "./imageType";
import type { PickedVideoFile } from "./videoType";

const ONE_IMAGE: Picker.ImagePickerOptions = { mediaTypes: "images", quality: 0.8, exif: false };

export const allowCamera = async () => (await Picker.requestCameraPermissionsAsync()).granted;
export const allowGallery = async () => (await Picker.requestMediaLibraryPermissionsAsync()).granted;

/** Null when the user goes back without an image. */
export const openCamera = async () => imageOf(await Picker.launchCameraAsync(ONE_IMAGE));
export const openGallery = async () => imageOf(await Picker.launchImageLibraryAsync(ONE_IMAGE));

const imageOf = ({ assets }: Picker.ImagePickerResult): PickedImage | null => assets?.[0] ?? null;

const ONE_VIDEO: Picker.ImagePickerOptions = { mediaTypes: "videos", videoMaxDuration: 120 };

export const recordVideo = async () => videoOf(await Picker.launchCameraAsync(ONE_VIDEO));
export const chooseVideo = async () => videoOf(await Picker.launchImageLibraryAsync(ONE_VIDEO));

const videoOf = ({ assets }: Picker.ImagePickerResult): PickedVideoFile | null => assets?.[0] ?? null;

/** The image of a camera or gallery that the phone ended this app for; null when there is none. */
export async function lostImage(): Promise<PickedImage | null> {
  const result = await Picker.getPendingResultAsync();
  return result && "assets" in result ? imageOf(result) : null;
}
