import { signedInUserId } from "@/core/tokens";

/**
 * Sends files one after another, all as one user, the one who is signed in now if nobody else is named: the phone's next one must not send them under
 * his name. Gives those that failed.
 */
export async function sendEach<File>(
  files: readonly File[],
  send: (file: File, user: string | undefined) => Promise<unknown>,
  user = signedInUserId() ?? undefined,
): Promise<File[]> {
  const failed: File[] = [];
  for (const file of files) {
    try {
      await send(file, user);
    } catch {
      failed.push(file);
    }
  }
  return failed;
}
