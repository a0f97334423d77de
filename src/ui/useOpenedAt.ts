import { useEffect, useState } from "react";
import { onActive } from "@/device/appState";

/**
 * When the app last came to the front with this screen: what is sorted by it does not move under the user's finger,
 * and a screen left open overnight does not show yesterday.
 */
export function useOpenedAt(): Date {
  const [openedAt, setOpenedAt] = useState(() => new Date());
  useEffect(() => onActive(() => setOpenedAt(new Date())), []);
  return openedAt;
}
