import { useState } from "react";

/** One open entry per list. */
export function useOneOpen() {
  const [openId, setOpenId] = useState<string | null>(null);
  return {
    isOpen: (id: string) => openId === id,
    toggle: (id: string) => setOpenId(openId === id ? null : id),
    close: () => setOpenId(null),
  };
}
