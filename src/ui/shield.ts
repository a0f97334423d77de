import { useSyncExternalStore } from "react";

// The second tap of a double tap must not press what has moved into the button's place. Holding the button itself for
// so long would make every quick save slower.

const SECOND_TAP_MS = 350;

let isUp = false;
let timer: ReturnType<typeof setTimeout> | undefined;
const listeners = new Set<() => void>();

function set(up: boolean): void {
  isUp = up;
  for (const listener of [...listeners]) listener();
}

/** Covers the screen until a second tap is over. */
export function raiseShield(): void {
  clearTimeout(timer);
  timer = setTimeout(() => set(false), SECOND_TAP_MS);
  set(true);
}

let pressed: string | null = null;

/** Does what a button is for. Choices and switches send as well, and are pressed one after the other. */
export function asButton(title: string, press: () => void): void {
  pressed = title;
  try {
    press();
  } finally {
    pressed = null;
  }
}

/** The title of the button that is being pressed, if it is one. */
export const pressedButton = (): string | null => pressed;

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

export const isShielded = (): boolean => isUp;
export const useIsShielded = (): boolean => useSyncExternalStore(subscribe, isShielded);
