import { downloadToCache } from "@/device/files";
import { OfflineError } from "./errors";
import { authHeader, currentTurn, refresh } from "./tokens";

/** Downloads a file of the server with the user's sign-in, which is renewed once when it has run out. */
export async function signedDownload(url: string, name: string): ReturnType<typeof downloadToCache> {
  const turn = currentTurn();
  const loaded = await downloadToCache(url, name, authHeader());
  if (loaded.status !== 401) return loaded;
  await refresh();
  // Somebody else's sign-in must not fetch it.
  if (turn !== currentTurn()) throw new OfflineError();
  return downloadToCache(url, name, authHeader());
}
