import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatDateTime } from "@/model/time/dates";
import { addDaysIso, formatIsoDate } from "@/model/time/days";
import type { Instant } from "@/model/time/timeZones";
import { outsideContractor, tellYourself } from "../outsideContractor";

const HOUR_MS = 3_600_000;
const QUARTER_MS = HOUR_MS / 4;

/** Two hours after the plan, or after now when the plan is past or missing, on the next full quarter of an hour. */
export function plusTwoHours(plannedAt: Instant | null, now: Instant): Date {
  const planned = plannedAt ? new Date(plannedAt).getTime() : 0;
  const later = Math.max(planned, new Date(now).getTime()) + 2 * HOUR_MS;
  return new Date(Math.ceil(later / QUARTER_MS) * QUARTER_MS);
}

/** The new time, and who hears of it. */
export function rescheduled(
  plannedAt: string | null,
  request: Pick<RequestDetail, "agreement" | "assignedTo" | "contractor">,
): string {
  const news = `Новый срок — ${formatDateTime(plannedAt)}`;
  const outside = outsideContractor(request);
  if (outside) return `${news}. ${tellYourself(outside)}`;
  const isTold = request.assignedTo || request.contractor;
  return isTold ? `${news}. Исполнитель получит уведомление` : news;
}

/** Nine o'clock of the day after the one that the text begins with, both as ДД.ММ.ГГГГ. */
export function tomorrowNine(text: string): string {
  const today = `${text.slice(6, 10)}-${text.slice(3, 5)}-${text.slice(0, 2)}`;
  return `${formatIsoDate(addDaysIso(today, 1))} 09:00`;
}
