import { openShareSheet } from "./share";

/** A browser installs nothing: it saves the file. */
export async function openPackage(uri: string): Promise<void> {
  await openShareSheet({ uri, mime: "application/vnd.android.package-archive", title: "" });
}
