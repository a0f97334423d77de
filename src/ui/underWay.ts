import { useLayoutEffect, useSyncExternalStore } from "react";

// What a form is still waiting for from the phone itself, such as a photo that is being made smaller. Whoever sends
// meanwhile would send without it, so every button rests, whichever form it belongs to: a second at most, as a rule.

const underWay = { making: 0, sending: 0 };
const listeners = new Set<() => void>();

function count(what: keyof typeof underWay, change: 1 | -1): void {
  underWay[what] += change;
  for (const listener of [...listeners]) listener();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

function useCounted(what: keyof typeof underWay, isOn: boolean): void {
  // Together with the draw that shows what was made: a later effect would leave a gap before or after it.
  useLayoutEffect(() => {
    if (!isOn) return;
    count(what, 1);
    return () => count(what, -1);
  }, [what, isOn]);
}

/** Holds the buttons on the screen while something that a form will send is being made. */
export const useHoldsButtons = (isMaking: boolean) => useCounted("making", isMaking);
export const useIsHeld = (): boolean => useSyncExternalStore(subscribe, () => underWay.making > 0);

/** Tells the buttons that rest meanwhile: they are not off for a reason of their own. */
export const useTellsSending = (isSending: boolean) => useCounted("sending", isSending);

/** Whether a button that can't be pressed is off for a reason of its own, and not until something has been sent. */
export const useIsOff = (disabled: boolean): boolean =>
  useSyncExternalStore(subscribe, () => disabled && underWay.sending === 0);
