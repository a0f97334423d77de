import { signedInUserId } from "@/core/tokens";

/**
 * Sends files one after another, all as the user who is signed in now: the phone's next one must not send them under
 * his name. Gives those that failed.
 */
export async function sendEach<File>(
  files: readonly File[],
  send: (file: File, user: string | undefined) => Promise<unknown>,
): Promise<File[]> {
  const user = signedInUserId() ?? undefined;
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
