const LONGEST_WORK_MS = 8;
/** So long a cheap phone is busy with a new screen, and a typist may look for the next letter. */
const PAUSE_MS = 1000;
/** Who writes a long text makes no pause, and the work must be done before the phone ends the app. */
const LONGEST_WAIT_MS = 5000;
/** Whoever waits looks so often whether the user has gone. */
const LOOK_MS = 100;

let busyUntil = 0;

/** A screen opens, or somebody types: long work waits for a pause. */
export function userIsBusy(): void {
  busyUntil = Date.now() + PAUSE_MS;
}

/** Nobody looks any more, and the phone may end the app at any moment: long work is done without a pause. */
export function userIsAway(): void {
  busyUntil = 0;
}

/** For long work in small pieces: asked before each, it gives the rest to wait for when taps and keys are due a turn. */
export function rests(): () => Promise<void> | undefined {
  let since = Date.now();
  const patientUntil = since + LONGEST_WAIT_MS;
  const busyFor = (now: number) => Math.max(0, Math.min(busyUntil, patientUntil) - now);
  const rest = async () => {
    do await new Promise((rested) => setTimeout(rested, Math.min(busyFor(Date.now()), LOOK_MS)));
    while (busyFor(Date.now()) > 0);
    since = Date.now();
  };
  return () => {
    const now = Date.now();
    return busyFor(now) > 0 || now - since >= LONGEST_WORK_MS ? rest() : undefined;
  };
}
