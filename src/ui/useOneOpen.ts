import { useState } from "react";

/** One open entry per list. */
export function useOneOpen() {
  const [openId, setOpenId] = useState<string | null>(null);
  return {
    isOpen: (id: string) => openId === id,
    toggle: (id: string) => setOpenId(openId === id ? null : id),
    close: () => setOpenId(null),
    /** Closes that entry alone: a late answer must not close the one opened since. */
    closeOne: (id: string) => setOpenId((open) => (open === id ? null : open)),
  };
}
