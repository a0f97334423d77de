// What a user enters: keys, choices, photos. The texts of a form also change when its record is read again, so they don't
// tell whether somebody has typed. It is noted before it takes effect: some choices send at once, and belong to their press.
let count = 0;

export function noteKeystroke(): void {
  count += 1;
}

export const keystrokes = (): number => count;
