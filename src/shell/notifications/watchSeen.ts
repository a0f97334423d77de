import { markNotificationsSeen } from "@/core/notifyCheck";
import { onServerAnswer, serverNow } from "@/core/serverClock";
import { onFocusChange } from "@/device/appState";

/**
 * What the open app shows is not told again by a notification. Without a network it shows nothing new, so its opening
 * counts once the server has answered.
 */
export function watchSeen(): () => void {
  let opened: Date | null = null;
  const ends = [
    onFocusChange((inFront) => {
      opened = inFront ? serverNow() : null;
    }),
    onServerAnswer(() => {
      if (opened) markNotificationsSeen(opened).catch(() => {});
      opened = null;
    }),
  ];
  return () => {
    for (const end of ends) end();
  };
}
