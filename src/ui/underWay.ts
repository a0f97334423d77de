import { useLayoutEffect, useSyncExternalStore } from "react";

// What a form is still waiting for from the phone itself, such as a photo that is being made smaller. Whoever sends
// meanwhile would send without it, so every button rests, whichever form it belongs to: a second at most, as a rule.

let underWay = 0;
const listeners = new Set<() => void>();

function count(change: 1 | -1): void {
  underWay += change;
  for (const listener of [...listeners]) listener();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

/** Holds the buttons on the screen while something that a form will send is being made. */
export function useHoldsButtons(isMaking: boolean): void {
  // Together with the draw that shows what was made: a later effect would leave a gap before or after it.
  useLayoutEffect(() => {
    if (!isMaking) return;
    count(1);
    return () => count(-1);
  }, [isMaking]);
}

export const useIsHeld = (): boolean => useSyncExternalStore(subscribe, () => underWay > 0);
