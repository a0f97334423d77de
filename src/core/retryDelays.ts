export const RETRY_DELAYS_MS = [2_000, 8_000, 30_000, 120_000] as const;

/** How long to wait after that many failed tries. */
export function retryDelayFor(attempts: number): number {
  const place = Math.min(Math.max(attempts, 1), RETRY_DELAYS_MS.length) - 1;
  return RETRY_DELAYS_MS[place] as number;
}
