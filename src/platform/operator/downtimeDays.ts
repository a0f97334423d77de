import { round2 } from "@/model/money/rounding";
import { type DowntimeCategory, SHIFT_ONLY_DOWNTIME_CATEGORIES } from "@/model/operator/downtimes";
import { daysInclusive } from "@/model/time/daySpans";
import { type Instant, toZonedInput } from "@/model/time/timeZones";

/** The calendar days of the zone that a downtime touches; it lasts until now while it has no end. */
export function downtimeDays(
  startedAt: Instant,
  endedAt: Instant | null,
  now: Instant,
  timeZone: string,
): number {
  const end = endedAt ?? now;
  if (new Date(end) < new Date(startedAt)) return 1;
  const dayOf = (instant: Instant) => toZonedInput(instant, timeZone).slice(0, 10);
  return daysInclusive(dayOf(startedAt), dayOf(end));
}

/** In roubles; none for a machine without a cost per day. */
export function downtimeCost(days: number, costPerDay: number | null): number | null {
  return costPerDay === null ? null : round2(days * costPerDay);
}

export function isShiftOnlyDowntime(category: DowntimeCategory): boolean {
  return SHIFT_ONLY_DOWNTIME_CATEGORIES.some((only) => only === category);
}
