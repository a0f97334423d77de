import { z } from "zod";
import { instant, userRefSchema, uuid } from "../server/fields";
import { ALL_DOWNTIME_CATEGORIES, SHIFT_HOURS_SOURCES } from "./downtimes";

const namedSchema = z.strictObject({ id: uuid, name: z.string() });
const count = z.int().nonnegative();

/** A machine operator's shift. */
export const shiftReportSchema = z.strictObject({
  id: uuid,
  equipment: z.strictObject({
    id: uuid,
    inventoryNumber: z.string(),
    manufacturer: z.string(),
    model: z.string(),
    kind: z.string(),
  }),
  operator: z.strictObject({ id: uuid, fullName: z.string(), phone: z.string().nullable() }),
  site: namedSchema.nullable(),
  client: namedSchema.nullable(),
  startedAt: instant,
  /** None while the shift runs. */
  endedAt: instant.nullable(),
  /** Readings of the engine-hour counter. */
  hoursStart: z.number(),
  hoursEnd: z.number().nullable(),
  hoursSource: z.enum(SHIFT_HOURS_SOURCES),
  /** By how much the first reading misses the last one of the previous shift. */
  hoursGap: z.number().nullable(),
  workKind: z.string().nullable(),
  volume: z.string().nullable(),
  note: z.string().nullable(),
  /** By the customer's foreman. */
  signed: z.strictObject({ name: z.string(), position: z.string(), signedAt: instant }).nullable(),
  signaturePath: z.string().nullish(),
  /** Whether there are photos of the counter. */
  photos: z.strictObject({ start: z.boolean(), end: z.boolean() }),
  /** When the shift was locked against changes. */
  lockedAt: instant.nullable(),
  act: z.strictObject({ id: uuid, number: z.string() }).nullable(),
  downtimes: z.array(
    z.strictObject({
      id: uuid,
      category: z.enum(ALL_DOWNTIME_CATEGORIES),
      startedAt: instant,
      endedAt: instant.nullable(),
      minutes: z.number().nonnegative(),
    }),
  ),
  hours: z.strictObject({
    total: z.number(),
    work: z.number(),
    downtime: z.number(),
    paidDowntime: z.number(),
    billable: z.number(),
  }),
});
export type ShiftReport = z.infer<typeof shiftReportSchema>;

/** The signed-in operator's own shifts. */
export const myShiftsSchema = z.array(shiftReportSchema);

export const shiftListSchema = z.strictObject({
  items: z.array(shiftReportSchema),
  totals: z.strictObject({
    shifts: count,
    /** Running shifts. */
    open: count,
    /** Ended shifts without a signature. */
    unsigned: count,
    work: z.number(),
    downtime: z.number(),
    engineHours: z.number(),
    /** Shifts whose first reading misses the last one of the previous shift. */
    hoursGaps: count,
  }),
});
export type ShiftList = z.infer<typeof shiftListSchema>;

/** An operator's month of hours. */
export const myMonthSchema = z.strictObject({
  operator: userRefSchema,
  /** Hours on shift by day. */
  byDay: z.record(z.string(), z.number()),
  shifts: count,
  /** Hours on shift, downtime included. */
  total: z.number(),
  work: z.number(),
  downtime: z.number(),
  machines: z.array(z.string()),
  month: z.string().regex(/^\d{4}-\d{2}$/, "месяц YYYY-MM"),
});
export type MyMonth = z.infer<typeof myMonthSchema>;
