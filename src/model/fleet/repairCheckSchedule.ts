import { z } from "zod";
import type { Instant } from "../time/timeZones";

/** The latest check, in days and in engine hours. */
export const LATEST_CHECK = { DAYS: 90, HOURS: 500 } as const;

const whole = (most: number) => z.int().min(1).max(most);

/** When a machine's operator is asked whether a repair has held: after so many days or engine hours. */
export const repairCheckScheduleSchema = z.discriminatedUnion("kind", [
  z.strictObject({ kind: z.literal("DAYS"), value: whole(LATEST_CHECK.DAYS) }),
  z.strictObject({ kind: z.literal("HOURS"), value: whole(LATEST_CHECK.HOURS) }),
]);
export type RepairCheckScheduleInput = z.infer<typeof repairCheckScheduleSchema>;

export const storedRepairCheckScheduleSchema = z.discriminatedUnion("kind", [
  z.strictObject({ kind: z.literal("DAYS"), value: z.int().min(1) }),
  z.strictObject({
    kind: z.literal("HOURS"),
    value: z.int().min(1),
    /** The machine's reading when the schedule was set. */
    baselineHours: z.int().nonnegative(),
  }),
]);
export type RepairCheckSchedule = z.infer<typeof storedRepairCheckScheduleSchema>;

type RepairCheckTarget =
  { scheduledFor: string; available: boolean } | { targetHours: number; available: boolean };

const DAY = 86_400_000;

/** What the check waits for. The days are whole ones of 24 hours since the machine's return to work. */
export function repairCheckTarget(
  schedule: unknown,
  returnedAt: Instant,
  currentHours: number,
  now: Instant,
): RepairCheckTarget | undefined {
  const { data } = storedRepairCheckScheduleSchema.safeParse(schedule);
  if (!data) return undefined;
  if (data.kind === "HOURS") {
    const targetHours = data.baselineHours + data.value;
    return { targetHours, available: currentHours >= targetHours };
  }
  const scheduledFor = new Date(new Date(returnedAt).getTime() + data.value * DAY);
  return { scheduledFor: scheduledFor.toISOString(), available: scheduledFor <= new Date(now) };
}
