import { z } from "zod";
import { codes } from "@/model/text/codes";
import { daysInclusive } from "@/model/time/daySpans";

// How a company's trial period is judged. The platform's server applies it; the app shows none of it.

/** What a pilot aims at, against the time before the platform. */
export const PILOT_TARGETS = {
  /** By which part of the time before. */
  assignReduction: 0.5,
  closeReduction: 0.25,
  /** In percentage points. */
  onTimeGainPoints: 15,
  /** In per cent. */
  throughPlatformShare: 90,
  activeUsersShare: 80,
} as const;

/** With fewer closed requests a goal has no verdict. */
export const PILOT_GOAL_MIN_CLOSED = 10;

/** Since when the platform knows how soon an engineer has seen his new request. */
export const SEEN_TRACKED_FROM = "2026-10-05T00:00:00+03:00";
export const SEEN_FAST_MINUTES = 15;
export const DELIVERY_TRACKED_FROM = "2026-10-07T00:00:00+03:00";
export const DELIVERY_FAST_MINUTES = 30;
export const BACKFILL_MINUTES = 30;

export const PILOT_WEEK_DAYS = 7;
/** The longest period of a report by weeks. */
export const PILOT_WEEK_MAX_DAYS = 92;
export const PILOT_WEEK_MIN_SAMPLE = 5;

const verdicts = { met: "достигнута", notMet: "не достигнута", noData: "нет данных" } as const;
export const PILOT_VERDICT_LABELS = codes(verdicts).labels;
export const PILOT_WEEK_VERDICT_LABELS = codes({ ...verdicts, early: "рано судить" }).labels;

export const pilotMonthQuerySchema = z.object({
  month: z
    .string()
    .regex(/^\d{4}-(0[1-9]|1[0-2])$/, "Месяц в формате ГГГГ-ММ")
    .optional(),
});

const reportDay = z.iso.date("Дата в формате ГГГГ-ММ-ДД").optional();

export const pilotWeekQuerySchema = z
  .object({
    from: reportDay,
    to: reportDay,
    /** The whole pilot. */
    whole: z.literal("1").optional(),
  })
  .refine(({ whole, from, to }) => !whole || (!from && !to), {
    path: ["whole"],
    message: "Весь пилот — без дат",
  })
  .refine(({ from, to }) => !to || !!from, { path: ["from"], message: "Укажите начало периода" })
  .refine(({ from, to }) => !from || !to || from <= to, {
    path: ["to"],
    message: "Начало периода позже его окончания",
  })
  .refine(({ from, to }) => !from || !to || daysInclusive(from, to) <= PILOT_WEEK_MAX_DAYS, {
    path: ["to"],
    message: `Период — не длиннее ${PILOT_WEEK_MAX_DAYS} дней`,
  });

export interface PilotWeekRow {
  totalUsers: number;
  created: number;
  closed: number;
}

/** The weeks since something first happened; of a pilot that has not begun, the last one. */
export function pilotWeeksSinceStart<Week extends PilotWeekRow>(weeks: readonly Week[]): Week[] {
  const start = weeks.findIndex(
    ({ totalUsers, created, closed }) => totalUsers > 0 || created > 0 || closed > 0,
  );
  // Without a start the -1 gives the last week.
  return weeks.slice(start);
}
