import { upload } from "@/device/upload";
import type { Upload, UploadAnswer } from "@/device/uploadType";
import { assertPlatform, assertPlatformRefuses, assertReachable } from "./api";
import { OfflineError } from "./errors";
import { answerOf, toApiError } from "./http";
import { API_PREFIX, CLIENT_TAG, TIMEOUT_MS } from "./server";
import { authHeader, signedInUserId } from "./tokens";

interface Sending extends Omit<Upload, "url" | "headers"> {
  headers: Record<string, string>;
  /** Whose files they are. */
  user: string | undefined;
  /** As of `api`. */
  check?(answer: unknown): unknown;
}

/** Sends files that may take longer than `api` waits, and gives the answer whatever its status, and when it was asked for. */
export async function signedUpload(
  path: string,
  sending: Sending,
): Promise<UploadAnswer & { begun: number }> {
  const { headers, user, check, ...content } = sending;
  // The upload goes past `api`, which would renew a sign-in that has run out.
  await assertReachable(user);
  // Somebody else's sign-in must not send them.
  if (user === undefined || signedInUserId() !== user) throw new OfflineError();
  const begun = performance.now();
  const answer = await upload({
    url: API_PREFIX + path,
    headers: { ...authHeader(), ...headers },
    ...content,
  }).catch(() => {
    throw new OfflineError();
  });
  const isTaken = answer.status >= 200 && answer.status < 300;
  if (isTaken) {
    const said = answer.text ? await answerOf(new Response(answer.text), TIMEOUT_MS) : null;
    await assertPlatform(said, { method: "POST", isWork: true, user }, begun);
    await check?.(said);
  }
  return { ...answer, begun };
}

interface Files extends Pick<Sending, "fields" | "files" | "user"> {
  ifMatch: string | undefined;
  idempotencyKey: string;
}

/** The same for a change of a record, which fails as one of `api` does. */
export async function uploadFiles(path: string, { ifMatch, idempotencyKey, ...sending }: Files) {
  const { status, text, begun } = await signedUpload(path, {
    ...sending,
    headers: {
      "X-Client": CLIENT_TAG,
      "Idempotency-Key": idempotencyKey,
      ...(ifMatch && { "If-Match": ifMatch }),
    },
  });
  if (status >= 200 && status < 300) return;
  const refusal = await toApiError(new Response(text, { status }));
  await assertPlatformRefuses(refusal, { user: sending.user }, begun);
  throw refusal;
}
