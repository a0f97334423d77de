import { startTransition, useEffect, useState } from "react";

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
