import { startTransition, useEffect, useState } from "react";

/** How long Android moves a new screen in. */
const OPENING_MS = 400;

/**
 * Whether the screen has come to rest. What lies below its first view is drawn after that: work done meanwhile makes
 * the movement falter, and holds up a tap on what is there already.
 */
export const useOpened = () => useLasting(true, OPENING_MS);

/**
 * Whether this has held for so long. What then follows is drawn without hurry.
 * What holds at the first drawing counts as new, unless it `began` before.
 */
export function useLasting(holds: boolean, ms: number, began = false): boolean {
  const [lasting, setLasting] = useState(holds && began);
  useEffect(() => {
    if (!holds) return;
    const timer = setTimeout(() => startTransition(() => setLasting(true)), ms);
    return () => {
      clearTimeout(timer);
      setLasting(false);
    };
  }, [holds, ms]);
  return holds && lasting;
}
