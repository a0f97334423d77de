/** 7 gives 07:00. */
export const digestHourLabel = (hour: number): string => `${String(hour).padStart(2, "0")}:00`;

/** The typed hour; null turns the digest off, nothing is given for what is no hour. */
export function digestHourOf(typed: string): number | null | undefined {
  if (!typed.trim()) return null;
  const hour = /^\d{1,2}$/.test(typed) ? Number(typed) : Number.NaN;
  return hour <= 23 ? hour : undefined;
}
