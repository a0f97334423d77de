import { addMonths } from "@/model/time/months";

/** The month of the phone's own calendar and the one before, as YYYY-MM. */
export function offeredMonths(today: Date): [current: string, last: string] {
  const current = `${today.getFullYear()}-${String(today.getMonth() + 1).padStart(2, "0")}`;
  return [current, addMonths(current, -1)];
}
