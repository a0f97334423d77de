/*
 * Checks the rounding down at the limits: 47.99 hours stay 47, and 71 hours are still 2 days.
 */
import { expect, it } from "vitest";
import { waitText } from "./waitText";

it.each([
  [0.5, "меньше часа"],
  [1, "1 ч"],
  [47.99, "47 ч"],
  [48, "2 сут"],
  [71, "2 сут"],
])("%s hours: %s", (hours, text) => {
  const from = new Date("2026-12-20T10:00:00Z");
  expect(waitText(from, new Date(from.getTime() + hours * 3_600_000))).toBe(text);
});
