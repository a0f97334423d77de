// Calendar days as the server sends them, YYYY-MM-DD. They have no time zone.

/** DD.MM.YYYY, cut from the text: through an instant a day could turn into its neighbour. */
export function formatIsoDate(day: string): string {
  return `${day.slice(8, 10)}.${day.slice(5, 7)}.${day.slice(0, 4)}`;
}

/** DD.MM */
export const dayMonth = (day: string): string => formatIsoDate(day).slice(0, 5);

/** Whether a text of the form YYYY-MM-DD names a day that exists. */
export function isRealDay(day: string): boolean {
  const date = new Date(`${day}T00:00:00Z`);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day);
}

/** The day n calendar days later, or earlier for a negative n. */
export function addDaysIso(day: string, n: number): string {
  const date = new Date(`${day}T00:00:00Z`);
  date.setUTCDate(date.getUTCDate() + n);
  return date.toISOString().slice(0, 10);
}
export { addDaysIso as addIsoDays, addDaysIso as shiftDay };
