import { cacheFile, fileSize } from "@/device/files";
import { apiBaseUrl } from "./server";
import { signedDownload } from "./signedDownload";

export const photoUrl = (path: string): string => apiBaseUrl() + path;

export function thumbUrl(path: string): string {
  return `${photoUrl(path)}${path.includes("?") ? "&" : "?"}size=thumb`;
}

/** The server refused a photo file. */
export class PhotoStatusError extends Error {
  constructor(readonly status: number) {
    super(`Фото не загрузилось: ${status}`);
  }
}

/** The address of a local copy of a photo, which is fetched when the phone has none yet. */
export async function cachedPhoto(path: string, thumb = true): Promise<string> {
  const name = `photo-${path.replace(/[^A-Za-z0-9]+/g, "-")}${thumb ? "-thumb" : ""}.img`;
  if (await fileSize(cacheFile(name))) return cacheFile(name);
  const loaded = await signedDownload(thumb ? thumbUrl(path) : photoUrl(path), name);
  if (loaded.uri === undefined) throw new PhotoStatusError(loaded.status);
  return loaded.uri;
}
