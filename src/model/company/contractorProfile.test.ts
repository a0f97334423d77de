/*
 * Pins the edges of the labels and of the public address, where rounding or a length changes the
 * result.
 */
import { expect, test } from "vitest";
import { arrivalLabel, PUBLIC_SLUG_RE, percentLabel } from "./contractorProfile";

// 0.01 h is 0.6 minutes and rises to the minimum of 5. 0.96 h is 57.6 minutes, rounded to the
// nearest 5, so "~60 мин" can appear just below one hour. 60 h is 2.5 days, rounded up to 3.
test.each([
  [null, "мало данных"],
  [0.01, "~5 мин"],
  [0.5, "~30 мин"],
  [0.96, "~60 мин"],
  [1, "~1 ч"],
  [47.4, "~47 ч"],
  [48, "~2 дн"],
  [60, "~3 дн"],
])("arrival in %s hours", (hours, label) => {
  expect(arrivalLabel(hours)).toBe(label);
});

test.each([
  [null, "—"],
  [0, "0\u00a0%"],
  [0.125, "13\u00a0%"],
])("share %s", (share, label) => {
  expect(percentLabel(share)).toBe(label);
});

// One first character, 1 to 38 in the middle and one last make 3 to 40 characters; a hyphen may
// stand only in the middle.
test.each([
  ["ab", false],
  ["a-b", true],
  ["ab-", false],
  ["Abc", false],
  ["a".repeat(40), true],
  ["a".repeat(41), false],
])("public address %s", (slug, valid) => {
  expect(PUBLIC_SLUG_RE.test(slug)).toBe(valid);
});
