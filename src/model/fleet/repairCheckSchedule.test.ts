/*
 * Pins the limits of a repair check schedule and the moment when the check falls due.
 */
import { expect, test } from "vitest";
import { repairCheckScheduleSchema, repairCheckTarget } from "./repairCheckSchedule";

// Both upper limits are included; zero and fractions are refused.
test.each([
  ["DAYS", 1, true],
  ["DAYS", 90, true],
  ["DAYS", 91, false],
  ["HOURS", 500, true],
  ["HOURS", 501, false],
  ["HOURS", 0, false],
  ["DAYS", 2.5, false],
])("a check after %s %d may be set: %s", (kind, value, isRight) => {
  expect(repairCheckScheduleSchema.safeParse({ kind, value }).success).toBe(isRight);
});

const BACK = "2026-10-24T07:00:00.000Z";

// The HOURS rows need a reading of 1200 + 250 = 1450, whatever the date. The DAYS rows ignore the
// meter and count from BACK.
test.each([
  ["three days, a minute before", { kind: "DAYS", value: 3 }, 0, "2026-10-27T06:59:00Z", false],
  ["three days, to the minute", { kind: "DAYS", value: 3 }, 0, "2026-10-27T07:00:00Z", true],
  ["engine hours, one short", { kind: "HOURS", value: 250, baselineHours: 1200 }, 1449, BACK, false],
  ["engine hours, reached", { kind: "HOURS", value: 250, baselineHours: 1200 }, 1450, BACK, true],
  ["a schedule of another form", { kind: "WEEKS", value: 1 }, 0, BACK, undefined],
])("whether the check is due: %s", (_, schedule, hours, now, available) => {
  // An unreadable schedule gives no target at all, hence undefined and not false.
  expect(repairCheckTarget(schedule, BACK, hours, now)?.available).toBe(available);
});
