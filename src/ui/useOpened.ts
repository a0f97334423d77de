import { useLasting } from "./useLasting";

/** How long Android moves a new screen in. */
const OPENING_MS = 400;

/**
 * Whether the screen has come to rest. What lies below its first view is drawn after that: work done meanwhile makes
 * the movement falter, and holds up a tap on what is there already.
 */
export const useOpened = () => useLasting(true, OPENING_MS);
