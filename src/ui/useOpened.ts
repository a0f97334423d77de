import { startTransition, useEffect, useState } from "react";

/** How long Android moves a new screen in. */
const OPENING_MS = 400;

/**
 * Whether the screen has come to rest. What lies below its first view is drawn after that: work done meanwhile makes
 * the movement falter, and holds up a tap on what is there already.
 */
export function useOpened(): boolean {
  const [opened, setOpened] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setOpened(true)), OPENING_MS);
    return () => clearTimeout(timer);
  }, []);
  return opened;
}
