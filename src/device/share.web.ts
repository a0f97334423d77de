import { viewableFile } from "./files";
import type { FileToShare } from "./shareType";

// The browser has no share sheet for every system: a file is saved, a text goes to the clipboard.

export async function openShareSheet({ uri }: FileToShare): Promise<boolean> {
  const link = document.createElement("a");
  link.href = await viewableFile(uri);
  link.download = uri.slice(uri.lastIndexOf("/") + 1);
  link.click();
  return true;
}

export async function shareText(message: string): Promise<void> {
  await navigator.clipboard.writeText(message);
}
