import { useState } from "react";

/** One open entry per list. */
export function useOneOpen() {
  const [openId, setOpenId] = useState<string | null>(null);
  return {
    isOpen: (id: string) => openId === id,
    toggle: (id: string) => setOpenId(openId === id ? null : id),
    /** With an id only that entry: a late answer must not close the one opened since. */
    close: (id?: string) => setOpenId((open) => (id === undefined || open === id ? null : open)),
  };
}
