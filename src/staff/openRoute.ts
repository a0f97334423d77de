import { tell } from "@/device/dialogs";
import { openLink } from "@/device/links";

/** Opens a route in the phone's maps app, or in its browser. */
export function openRoute(url: string): Promise<void> {
  return openLink(url).catch(() => tell("Не открылось", "Нет приложения для карт и браузера"));
}
