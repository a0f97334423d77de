import { z } from "zod";
import { round2 } from "../money/rounding";

/** The least hours of a request and of a user's normal working day. */
export const PLANNED_HOURS_MIN = 0.5;
export const HOURS_MAX = 24;

export function hoursFrom(min: number, tooFew: string) {
  return z.number("Часы — числом").min(min, tooFew).max(HOURS_MAX, `Не больше ${HOURS_MAX} ч`);
}

/** The bounds hold for the hours as typed, before they are rounded. */
export const plannedHoursSchema = hoursFrom(PLANNED_HOURS_MIN, "Не меньше 0,5 ч").transform(round2).nullish();

/** A user's normal hours follow the rule of a request's hours. */
export const workHoursPerDaySchema = plannedHoursSchema;
