/*
 * Checks how typed numbers are read, written back and judged against limits. The reader tells
 * blank from unreadable, and the other helpers build on that difference.
 */
import { expect, test } from "vitest";
import { numberError, parseDecimal, readNumber, withComma } from "./decimals";

// Only the first comma becomes a point, so "1,000,5" turns into "1.000,5" and is refused. "1e999"
// has the right form but overflows to infinity.
test.each([
  ["4,5", 4.5],
  [" -3. ", -3],
  [",5", 0.5],
  ["1e3", 1000],
  ["0", 0],
  ["", null],
  [" ", null],
  ["1 000", 1000],
  ["1\u00a0234,5", 1234.5],
  ["1,000,5", null],
  ["0x10", null],
  ["Infinity", null],
  ["1e999", null],
])("%j reads as %s", (text, value) => {
  expect(parseDecimal(text)).toBe(value);
});

test("a number written with a comma is read back", () => {
  // 1e-7 is written with an exponent, which the reader accepts.
  expect([withComma(2.5), parseDecimal(withComma(1e-7))]).toEqual(["2,5", 1e-7]);
});

test("blank, unreadable and what is allowed inside are told apart", () => {
  expect([readNumber(" "), readNumber(" ", { empty: 0 }), readNumber("два")]).toEqual([null, 0, undefined]);
  // The form is tested after the comma has become a point; three decimals don't match it.
  expect(readNumber("1,555", { form: /^\d+(\.\d\d?)?$/ })).toBeUndefined();
});

// The first broken limit is reported: 2,5 is also above 1, yet the answer is about whole numbers.
// A blank text breaks no limit.
test.each([
  ["два", {}, "Введите число"],
  ["", { positive: true }, undefined],
  ["0", { positive: true }, "Больше нуля"],
  ["0", {}, undefined],
  ["-1", {}, "Не меньше нуля"],
  ["2,5", { whole: true, most: 1 }, "Целое число"],
  ["1,005", { hundredths: true }, "До двух знаков после запятой"],
  ["1 234,07", { hundredths: true }, undefined],
  ["1001", { most: 1000 }, "Не больше 1\u00a0000"],
])("what is said of %j with %j", (text, limits, error) => {
  expect(numberError(text, limits)).toBe(error);
});
