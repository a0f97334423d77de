const DAY_MS = 24 * 60 * 60_000;

/** Whole days from one YYYY-MM-DD day to another, negative when the second lies earlier. */
export function daysBetweenIso(from: string, to: string): number {
  return Math.round((Date.parse(`${to}T00:00:00Z`) - Date.parse(`${from}T00:00:00Z`)) / DAY_MS);
}

/** The length of a period whose both end days count. */
export function daysInclusive(from: string, to: string): number {
  return daysBetweenIso(from, to) + 1;
}
export { daysInclusive as absenceDays };
