import { round2 } from "@/model/money/rounding";
import { dayLoadWarning, requestHours } from "./dayLoad";
import type { EngineerDay } from "./engineerDays";

/**
 * Warns somebody who works alone that a request does not fit into its day. The request's own stored hours are taken
 * out first. Without readable hours only the warnings that need none are left.
 */
export function soloDayText(
  day: EngineerDay,
  hours: number | null | undefined,
  requestId?: string,
): string | null {
  const own = day.requests.filter(({ id }) => id === requestId);
  const ownHours = own.reduce((sum, { plannedHours }) => sum + requestHours(plannedHours), 0);
  const others = { ...day, planned: round2(day.planned - ownHours) };
  const warning = dayLoadWarning(day.date, others, hours === undefined ? Number.NaN : requestHours(hours));
  return warning && `⚠ ${warning}. Сохранить можно`;
}
