/*
 * Runs each text through three validators side by side, since each accepts a different set of
 * instants.
 */
import { expect, test } from "vitest";
import { checkedInstant, instant, instantWithOffset } from "./fields";

// February 30 and hour 24 pass the first check because its pattern only counts digits.
test.each([
  // text, form only, real and in UTC, real with any zone
  ["2026-05-01T10:00:00.123456Z", true, true, true],
  ["2026-05-01T10:00Z", false, true, true],
  ["2026-05-01T10:00:00+03:00", false, false, true],
  ["2026-02-30T10:00:00Z", true, false, false],
  ["2026-05-01T24:00:00Z", true, false, false],
  ["2026-05-01 10:00:00Z", false, false, false],
  ["2026-05-01T10:00:00", false, false, false],
])("instants: %s", (text, form, utc, zoned) => {
  expect([instant, checkedInstant, instantWithOffset].map((field) => field.safeParse(text).success)).toEqual([
    form,
    utc,
    zoned,
  ]);
});
