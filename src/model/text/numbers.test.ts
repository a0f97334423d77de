/*
 * Checks the grouping of thousands and the rounding of decimal hours, with a dash for missing
 * values.
 */
import { expect, test } from "vitest";
import { formatHours, formatNumber } from "./numbers";

test.each([
  [1234567, "1 234 567"],
  [-1234, "-1 234"],
  [-123, "-123"],
  [1234.567, "1 234.567"],
  [0, "0"],
  [null, "—"],
])("number %s", (value, text) => {
  expect(formatNumber(value)).toBe(text.replaceAll(" ", "\u00A0"));
});

// 1.999 hours are 119.94 minutes, rounded to 120 before the split, so no "1 ч 60 мин" appears.
test.each([
  [2.5, "2 ч 30 мин"],
  [0.25, "15 мин"],
  [1.999, "2 ч"],
  [0.999, "1 ч"],
  [0, "0 ч"],
  [undefined, "—"],
])("%s hours", (hours, text) => {
  expect(formatHours(hours)).toBe(text);
});
