/*
 * Checks the counting of working days against plain weeks and against calendars with exceptions.
 */
import { expect, test } from "vitest";
import { addWorkingDaysIso, daysBetweenIso } from "./workingDays";

const calendar = (workdays: string[] = [], daysOff: string[] = []) => ({
  workdays: new Set(workdays),
  daysOff: new Set(daysOff),
});

// 7 March 2025 is a Friday. Six days on are the 10th to the 14th and then Monday the 17th. A day
// in both sets counts as worked, and zero days return even a Sunday unchanged.
test.each([
  ["2025-03-07", 1, calendar(), "2025-03-10"],
  ["2025-03-07", 1, calendar(["2025-03-08"]), "2025-03-08"],
  ["2025-03-07", 1, calendar([], ["2025-03-10"]), "2025-03-11"],
  ["2025-03-07", 1, calendar(["2025-03-10"], ["2025-03-10"]), "2025-03-10"],
  ["2025-03-07", 6, calendar(), "2025-03-17"],
  ["2025-03-09", 0, calendar(), "2025-03-09"],
])("from %s %i working days on", (day, n, days, reached) => {
  expect(addWorkingDaysIso(day, n, days)).toBe(reached);
});

test("days between may be negative", () => {
  expect(daysBetweenIso("2025-03-01", "2025-02-27")).toBe(-2);
});
