// Calendar months as YYYY-MM.

const MONTHS = [
  "январь",
  "февраль",
  "март",
  "апрель",
  "май",
  "июнь",
  "июль",
  "август",
  "сентябрь",
  "октябрь",
  "ноябрь",
  "декабрь",
];

export const monthName = (month: string): string => MONTHS[Number(month.slice(5, 7)) - 1] ?? "";

/** март 2027, from 2027-03 */
export const monthLabel = (month: string): string => `${monthName(month)} ${month.slice(0, 4)}`;

/** 03.2027, from 2027-03 */
export const formatMonth = (month: string): string => `${month.slice(5, 7)}.${month.slice(0, 4)}`;

/** The month so many months later, or earlier for a negative n. */
export function addMonths(month: string, n: number): string {
  const date = new Date(`${month}-01T00:00:00Z`);
  date.setUTCMonth(date.getUTCMonth() + n);
  return date.toISOString().slice(0, 7);
}
