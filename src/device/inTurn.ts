/** For so long after a dialog has opened, a tap on it is the second one of a double tap: it answers nothing. */
export const SECOND_TAP_MS = 350;

let last: Promise<unknown> = Promise.resolve();

/** Dialogs wait for each other: a second system dialog would silently close the first. */
export function inTurn<A extends unknown[], R>(show: (...args: A) => Promise<R>): (...args: A) => Promise<R> {
  return (...args) => {
    const shown = last.then(() => show(...args));
    last = shown.catch(() => {});
    return shown;
  };
}
