import { todayIso } from "@/model/staff/credentials";
import { addDaysIso } from "@/model/time/days";

export { daysBetweenIso } from "@/model/time/daySpans";
/** The payment rules count in Moscow days, whatever zone the company is in. */
export { todayIso as paymentsToday };

/** Days that differ from plain weeks of Monday to Friday. */
export interface WorkingDayCalendar {
  /** Saturdays and Sundays that are worked. */
  workdays: ReadonlySet<string>;
  /** Public holidays and the like. */
  daysOff: ReadonlySet<string>;
}

export function isWorkingDayIso(day: string, { workdays, daysOff }: WorkingDayCalendar): boolean {
  if (workdays.has(day)) return true;
  if (daysOff.has(day)) return false;
  const weekday = new Date(`${day}T00:00:00Z`).getUTCDay();
  return weekday !== 0 && weekday !== 6;
}

/** The n-th working day after the given one, which itself never counts. */
export function addWorkingDaysIso(day: string, n: number, calendar: WorkingDayCalendar): string {
  let reached = day;
  for (let left = n; left > 0; ) {
    reached = addDaysIso(reached, 1);
    if (isWorkingDayIso(reached, calendar)) left -= 1;
  }
  return reached;
}
