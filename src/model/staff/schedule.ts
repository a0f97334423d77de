import { z } from "zod";
import { PRIORITIES, REQUEST_STATUSES } from "../requests/requestCodes";
import { instant, uuid } from "../server/fields";
import { codes } from "../text/codes";
import { ABSENCE_KINDS } from "./absenceKinds";
import { planningDay } from "./absences";

const specializationGaps = codes({
  NO_BRAND: "Нет специалиста по марке",
  NO_PERMIT: "Нет специалиста с действующими допусками",
  NO_HOURS: "У подходящих инженеров нет свободных часов",
  REASSIGN: "Требуется назначение или замена инженера",
});
export const SPECIALIZATION_GAP_LABELS = specializationGaps.labels;

const count = z.int().nonnegative();
const hours = z.number().nonnegative();

const specializationGapSchema = z.strictObject({
  day: z.string(),
  brand: z.string(),
  permits: z.array(z.string()),
  requests: z.array(
    z.strictObject({
      id: uuid,
      number: z.string(),
      title: z.string(),
      reason: z.enum(specializationGaps.codes),
      /** Names of engineers who could take it. */
      candidates: z.array(z.string()),
    }),
  ),
});
export type SpecializationGap = z.infer<typeof specializationGapSchema>;

const dayLoadSchema = z.strictObject({
  count,
  planned: hours,
  /** Requests without a duration. */
  unknown: z.number().nonnegative(),
  /** Work outside the platform. */
  extra: hours,
  capacity: hours,
  dayOff: z.boolean(),
  /** What the engineer entered for the day. */
  entry: z
    .strictObject({
      extraHours: z.number().nullable(),
      capacityHours: z.number().nullable(),
      note: z.string().nullable(),
    })
    .nullable(),
});

// The lists of an engineer and the unassigned ones have one entry for each day of the schedule.
const scheduleEngineerSchema = z.strictObject({
  id: uuid,
  fullName: z.string(),
  counts: z.array(count),
  total: count,
  absent: z.array(z.enum(ABSENCE_KINDS).nullable()),
  workHoursPerDay: hours,
  load: z.array(dayLoadSchema),
});

/** The engineers' load over a run of days. */
export const scheduleSchema = z.strictObject({
  timeZone: z.string(),
  /** Requests at risk of having no suitable engineer. */
  specializationGaps: z.array(specializationGapSchema).optional(),
  days: z.array(z.strictObject({ date: planningDay, from: instant, to: instant })),
  engineers: z.array(scheduleEngineerSchema),
  unassigned: z.array(count),
  unassignedHours: z.array(hours),
  requests: z.array(
    z.strictObject({
      id: uuid,
      number: z.string(),
      title: z.string(),
      status: z.enum(REQUEST_STATUSES),
      priority: z.enum(PRIORITIES),
      plannedAt: instant,
      plannedHours: z.number().nullable(),
      assignedToId: uuid.nullable(),
      /** The place of its day in `days`. */
      day: count,
    }),
  ),
});
export type Schedule = z.infer<typeof scheduleSchema>;
