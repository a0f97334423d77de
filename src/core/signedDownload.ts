import { downloadToCache } from "@/device/files";
import { OfflineError } from "./errors";
import { authHeader, currentSignIn, refresh } from "./tokens";

/** Downloads a file of the server with the user's sign-in, which is renewed once when it has run out. */
export async function signedDownload(url: string, name: string): ReturnType<typeof downloadToCache> {
  const signIn = currentSignIn();
  const loaded = await downloadToCache(url, name, authHeader());
  if (loaded.status !== 401) return loaded;
  await refresh();
  // Somebody else's sign-in must not fetch it.
  if (signIn !== currentSignIn()) throw new OfflineError();
  return downloadToCache(url, name, authHeader());
}
