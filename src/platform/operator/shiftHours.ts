import { round2 } from "@/model/money/rounding";
import type { DowntimeCategory } from "@/model/operator/downtimes";
import type { Instant } from "@/model/time/timeZones";
import { minutesBetween } from "@/operator/shiftTexts";

/** A shift or a downtime; without an end while it runs. */
interface Span {
  startedAt: Instant;
  endedAt: Instant | null;
}

const time = (instant: Instant) => new Date(instant).getTime();

/** The part of a downtime that lies within the shift. */
export function downtimeMinutesInShift(shift: Span, downtime: Span, now: Instant): number {
  const shiftEnd = shift.endedAt ?? now;
  const from = Math.max(time(shift.startedAt), time(downtime.startedAt));
  const to = Math.min(time(shiftEnd), time(downtime.endedAt ?? shiftEnd));
  return minutesBetween(new Date(from), new Date(to));
}

interface ShiftHours {
  total: number;
  work: number;
  downtime: number;
  paidDowntime: number;
  /** Work and paid downtime. */
  billable: number;
}

export function shiftHours(
  shift: Span,
  downtimes: readonly (Span & { category: DowntimeCategory })[],
  paidCategories: readonly DowntimeCategory[],
  now: Instant,
): ShiftHours {
  const minutesOf = (some: readonly Span[]) =>
    some.reduce((sum, downtime) => sum + downtimeMinutesInShift(shift, downtime, now), 0);
  const paid = downtimes.filter(({ category }) => paidCategories.includes(category));

  // Overlapping downtimes are summed as they are, so together they may exceed the shift.
  const total = minutesBetween(shift.startedAt, shift.endedAt ?? now);
  const downtime = Math.min(minutesOf(downtimes), total);
  const paidDowntime = Math.min(minutesOf(paid), downtime);
  const work = total - downtime;

  const hours = (minutes: number) => round2(minutes / 60);
  return {
    total: hours(total),
    work: hours(work),
    downtime: hours(downtime),
    paidDowntime: hours(paidDowntime),
    billable: hours(work + paidDowntime),
  };
}
