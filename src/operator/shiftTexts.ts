import { russianNumber } from "@/model/text/russianNumber";
import type { Instant } from "@/model/time/timeZones";

/** Whole minutes to a later instant. */
export function minutesBetween(from: Instant, to: Instant): number {
  return Math.max(0, Math.round((new Date(to).getTime() - new Date(from).getTime()) / 60_000));
}

/** 7,5 ч */
export function formatShiftHours(hours: number): string {
  return `${russianNumber(hours, 2)} ч`;
}

/** 2 ч 5 мин */
export function durationText(minutes: number): string {
  const total = Math.max(0, Math.round(minutes));
  const hours = Math.floor(total / 60);
  const rest = total % 60;
  if (hours === 0) return `${rest} мин`;
  return rest === 0 ? `${hours} ч` : `${hours} ч ${rest} мин`;
}

/** How a shift's first reading of the engine hours misses the last one of the previous shift. */
export function hoursGapText(gap: number | null): string | null {
  if (!gap) return null;
  return gap > 0 ? `+${gap} мото·ч вне смен` : `счётчик меньше прошлой смены на ${-gap}`;
}
