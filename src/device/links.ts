import { Linking } from "react-native";

/** Opens an address outside the app: a web page, a phone number, a map. */
export async function openLink(url: string): Promise<void> {
  await Linking.openURL(url);
}

/** Opens the app's page in the phone's settings. */
export async function openAppSettings(): Promise<void> {
  await Linking.openSettings();
}
