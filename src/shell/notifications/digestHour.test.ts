/*
 * Pins the three results of reading an hour: a number, null for blank, undefined for anything
 * else.
 */
import { expect, test } from "vitest";
import { digestHourOf } from "./digestHour";

test.each([
  ["5", 5],
  ["05", 5],
  ["0", 0],
  ["23", 23],
  ["", null],
  [" ", null],
  ["24", undefined],
  ["1.", undefined],
  [" 5", undefined],
])("the hour %o is read as %o", (typed, hour) => {
  expect(digestHourOf(typed)).toBe(hour);
});
