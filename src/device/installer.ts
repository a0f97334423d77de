import { getContentUriAsync } from "expo-file-system/legacy";
import { startActivityAsync } from "expo-intent-launcher";

const MAY_READ = 1;

/** Hands a package file to Android's installer. Fails when Android refuses to open it. */
export async function openPackage(uri: string): Promise<void> {
  const opened = startActivityAsync("android.intent.action.VIEW", {
    data: await getContentUriAsync(uri),
    type: "application/vnd.android.package-archive",
    flags: MAY_READ,
  });
  // A refusal comes at once; else the answer waits until the user is back.
  await Promise.race([opened, new Promise((resolve) => setTimeout(resolve, 1000))]);
}
