/*
 * Checks that days are formatted from their own digits and shifted by calendar days across month,
 * year and leap-day borders.
 */
import { expect, test } from "vitest";
import { addDaysIso, formatIsoDate } from "./days";

test("a day is shown by its own digits, also out of an instant", () => {
  expect(formatIsoDate("2025-03-07")).toBe("07.03.2025");
  expect(formatIsoDate("2025-03-07T22:30:00Z")).toBe("07.03.2025");
});

test.each([
  ["2025-02-27", 2, "2025-03-01"],
  ["2024-03-01", -1, "2024-02-29"],
  ["2025-12-31", 1, "2026-01-01"],
  ["2025-03-30", 365, "2026-03-30"],
])("%s %i days on", (day, n, result) => {
  expect(addDaysIso(day, n)).toBe(result);
});
