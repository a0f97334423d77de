/*
 * Runs plannedHoursSchema over rounded, empty, out-of-range and non-numeric hours, comparing the
 * parsed value or the first issue's message with what the row expects.
 */
import { expect, test } from "vitest";
import { plannedHoursSchema } from "./workHours";

test.each([
  [1.125, 1.13],
  [0.5, 0.5],
  [24, 24],
  [null, null],
  [undefined, undefined],
  [0.499, "Не меньше 0,5 ч"],
  // It would round to 24.
  [24.001, "Не больше 24 ч"],
  ["8", "Часы — числом"],
  [Number.NaN, "Часы — числом"],
])("planned hours: %s", (hours, expected) => {
  const { data, error } = plannedHoursSchema.safeParse(hours);
  expect(error ? error.issues[0]?.message : data).toBe(expected);
});
