import { downloadToCache, removeFile } from "@/device/files";
import { OfflineError } from "./errors";
import { authHeader, refresh, watchSignIn } from "./tokens";

/** Downloads a file of the server with the user's sign-in, which is renewed once when it has run out. */
export async function signedDownload(url: string, name: string): ReturnType<typeof downloadToCache> {
  const isStillIn = watchSignIn();
  let loaded = await downloadToCache(url, name, authHeader());
  if (loaded.status === 401) {
    await refresh();
    // Somebody else's sign-in must not fetch it.
    if (!isStillIn()) throw new OfflineError();
    loaded = await downloadToCache(url, name, authHeader());
  }
  if (isStillIn()) return loaded;
  if (loaded.uri !== undefined) await removeFile(loaded.uri).catch(() => {});
  throw new OfflineError();
}
