const LONGEST_WORK_MS = 8;

/** For long work in small pieces: asked after each, it gives the rest to wait for when taps and keys are due a turn. */
export function rests(): () => Promise<void> | undefined {
  let since = Date.now();
  const rest = async () => {
    await new Promise((rested) => setTimeout(rested));
    since = Date.now();
  };
  return () => (Date.now() - since < LONGEST_WORK_MS ? undefined : rest());
}
