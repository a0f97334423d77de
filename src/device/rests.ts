const LONGEST_WORK_MS = 8;
/** So long a cheap phone is busy with a new screen, and a typist may look for the next letter. */
const PAUSE_MS = 1000;

let busyUntil = 0;

/** A screen opens, or somebody types: long work waits for a pause. */
export function userIsBusy(): void {
  busyUntil = Date.now() + PAUSE_MS;
}

/** For long work in small pieces: asked before each, it gives the rest to wait for when taps and keys are due a turn. */
export function rests(): () => Promise<void> | undefined {
  let since = Date.now();
  const rest = async () => {
    await new Promise((rested) => setTimeout(rested, busyUntil - Date.now()));
    since = Date.now();
  };
  return () => {
    const now = Date.now();
    return now < busyUntil || now - since >= LONGEST_WORK_MS ? rest() : undefined;
  };
}
