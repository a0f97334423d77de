import * as Sharing from "expo-sharing";
import { Share } from "react-native";
import type { FileToShare } from "./shareType";

/** Offers a file to the phone's other apps. Gives false on a phone that can't share files. */
export async function openShareSheet({ uri, mime, title, kind }: FileToShare): Promise<boolean> {
  if (!(await Sharing.isAvailableAsync())) return false;
  await Sharing.shareAsync(uri, { mimeType: mime, dialogTitle: title, UTI: kind });
  return true;
}

/** Offers a text, such as a link, to the phone's other apps. */
export async function shareText(message: string): Promise<void> {
  await Share.share({ message });
}
