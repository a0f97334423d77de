/** Calls back once nothing is left to draw or to work out, or when that takes too long; gives the function that cancels it. */
export function whenIdle(callback: () => void): () => void {
  const handle = requestIdleCallback(callback, { timeout: 3000 });
  return () => cancelIdleCallback(handle);
}
