import { upload } from "@/device/upload";
import type { Upload } from "@/device/uploadType";
import { api } from "./api";
import { OfflineError } from "./errors";
import { toApiError } from "./http";
import { API_PREFIX, CLIENT_TAG } from "./server";
import { authHeader, signedInUserId } from "./tokens";

interface Sending extends Pick<Upload, "fields" | "files"> {
  ifMatch: string | undefined;
  idempotencyKey: string;
  /** Whose files they are. */
  user: string | undefined;
}

/** Sends files that may take longer than `api` waits. Fails as that does. */
export async function uploadFiles(path: string, { ifMatch, idempotencyKey, user, ...content }: Sending) {
  // The upload goes past `api`, which would renew a sign-in that has run out.
  await api("/auth/me", { user }).catch(() => {});
  // Somebody else's sign-in must not send them.
  if (signedInUserId() !== (user ?? null)) throw new OfflineError();
  const { status, text } = await upload({
    url: API_PREFIX + path,
    headers: {
      ...authHeader(),
      "X-Client": CLIENT_TAG,
      ...(ifMatch && { "If-Match": ifMatch }),
      "Idempotency-Key": idempotencyKey,
    },
    ...content,
  }).catch(() => {
    throw new OfflineError();
  });
  if (status < 200 || status >= 300) throw await toApiError(new Response(text, { status }));
}
