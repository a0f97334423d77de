import { z } from "zod";
import { can } from "@/model/account/rights";
import type { CompanyMode, Role } from "@/model/company/companies";
import { round2 } from "@/model/money/rounding";
import { day, uuid } from "@/model/server/fields";
import type { AbsenceKind } from "@/model/staff/absenceKinds";
import { daysInclusive } from "@/model/time/daySpans";
import { hoursFrom } from "@/model/time/workHours";
import { type DayLoad, ENGINEER_DAY_NOTE_MAX } from "./dayLoad";

/** The longest period of one query, both end days counted. */
export const ENGINEER_DAYS_MAX = 62;

const hours = hoursFrom(0, "Не меньше 0").nullish();

/** What an engineer stores for a single day. */
export const engineerDaySchema = z.object({
  /** Busy outside the platform; none is the same as 0. */
  extraHours: hours.transform((value) => (value ? round2(value) : null)),
  /** The working hours of this day; 0 is a day off, none the user's normal hours. */
  capacityHours: hours.transform((value) => (value == null ? null : round2(value))),
  note: z
    .string()
    .trim()
    .max(ENGINEER_DAY_NOTE_MAX, `Не более ${ENGINEER_DAY_NOTE_MAX} символов`)
    .nullish()
    .transform((text) => text || null),
});
export type EngineerDayEntry = z.infer<typeof engineerDaySchema>;

export const engineerDayDateSchema = z
  .string()
  .trim()
  .regex(/^\d{4}-\d{2}-\d{2}$/, { error: "Дата в формате ГГГГ-ММ-ДД", abort: true })
  .refine((text) => day.safeParse(text).success, { error: "Такой даты нет", abort: true });

export const engineerDaysQuerySchema = z
  .object({
    from: engineerDayDateSchema.optional(),
    to: engineerDayDateSchema.optional(),
    /** Another engineer, whose days are read. */
    userId: uuid.optional(),
  })
  .superRefine(({ from, to }, context) => {
    if (!from || !to) return;
    const refuse = (message: string) => context.addIssue({ code: "custom", path: ["to"], message });
    if (to < from) refuse("Конец — не раньше начала");
    else if (daysInclusive(from, to) > ENGINEER_DAYS_MAX) refuse(`Не больше ${ENGINEER_DAYS_MAX} дней`);
  });

export interface EngineerDay extends DayLoad, EngineerDayEntry {
  date: string;
  absent: AbsenceKind | null;
  requests: {
    id: string;
    number: string;
    customer: string;
    title: string;
    plannedHours: number | null;
  }[];
}

/** The answer about a period of an engineer's days, the first day first. */
export interface EngineerDays {
  /** The user's normal hours. */
  workHoursPerDay: number;
  days: EngineerDay[];
}

/** Whose days a user may read and change. */
export function engineerDayAccess(role: Role, companyMode: CompanyMode): "own" | "any" | null {
  if (role === "ENGINEER") return "own";
  if (role === "OWNER") return companyMode === "SOLO_ENGINEER" ? "own" : null;
  const plans = role === "DISPATCHER" || role === "ADMIN";
  return plans && can(role, "request:assign", companyMode) ? "any" : null;
}
