let pressedAt = 0;

export function notePress(): void {
  pressedAt = performance.now();
}

/** Whoever has pressed a button since then has seen what the screen showed. */
export const pressedSince = (time: number): boolean => pressedAt > time;
