import { requireOptionalNativeModule } from "expo";
import { TurboModuleRegistry } from "react-native";
import { cacheFile, fileSize, moveFile } from "./files";
import { MADE_VIDEO, type MadeFile } from "./videoType";

// A build may lack any of the libraries. Each is asked for before it is loaded, since loading one that is not there
// ends the app.

/** Repairs must stay recognisable: the longer side in pixels. */
const MAX_SIDE = 1280;

async function compressor() {
  if (!TurboModuleRegistry.get("NitroModules")) return null;
  const { NitroModules } = await import("react-native-nitro-modules");
  if (!NitroModules.hasHybridObject("Compressor")) return null;
  return (await import("react-native-compressor")).Video;
}

/** Makes a smaller MP4 file, telling the part that is done from 0 to 1. Null when this build can't. */
export async function compressVideo(
  uri: string,
  onProgress: (part: number) => void,
): Promise<MadeFile | null> {
  const video = await compressor();
  if (!video) return null;
  const made = await video.compress(uri, { maxSize: MAX_SIDE }, onProgress);
  return keptAs(`${MADE_VIDEO}${Date.now()}.mp4`, made);
}

/** Makes a JPEG still of a video. Null when this build can't. */
export async function posterOf(uri: string): Promise<MadeFile | null> {
  if (!requireOptionalNativeModule("ExpoVideoThumbnails")) return null;
  const { getThumbnailAsync } = await import("expo-video-thumbnails");
  const made = await getThumbnailAsync(uri, { quality: 0.6 });
  return keptAs(`repair-poster-${Date.now()}.jpg`, made.uri);
}

/** Gives a made file the name under which the sweep finds it when the app ends before it is deleted. */
async function keptAs(name: string, made: string): Promise<MadeFile> {
  const uri = cacheFile(name);
  await moveFile(made.startsWith("/") ? `file://${made}` : made, uri);
  return { uri, size: await fileSize(uri) };
}

/** Whether the present network costs nothing per byte. Null when this build can't tell. */
export async function isUnmetered(): Promise<boolean | null> {
  if (!requireOptionalNativeModule("ExpoNetwork")) return null;
  const { getNetworkStateAsync, NetworkStateType } = await import("expo-network");
  const { type } = await getNetworkStateAsync();
  return type === NetworkStateType.WIFI || type === NetworkStateType.ETHERNET;
}
