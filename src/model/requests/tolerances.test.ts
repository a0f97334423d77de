/*
 * Pins reading of typed measurements and tolerances, and their writing for editing and for
 * display.
 */
import { expect, test } from "vitest";
import { readTolerance } from "./readTolerance";
import { measurementNumber, plainNumber, toleranceText } from "./tolerances";

// Inner blanks, exponents and a bare trailing point are refused, not repaired.
test.each([
  ["1,5", 1.5],
  [" 12 ", 12],
  ["-2", -2],
  ["+,5", 0.5],
  ["1.", null],
  ["1e3", null],
  ["1 000", null],
  ["9".repeat(400), null],
  ["", null],
  [undefined, null],
])("measurement %j", (text, value) => {
  expect(measurementNumber(text)).toBe(value);
});

// The last two values would get an exponent from String(), which the reader refuses.
test.each([0.05, -1234.5, 1e-7, 1e21])("%d can be read back", (value) => {
  expect(measurementNumber(plainNumber(value))).toBe(value);
});

// Equal bounds are accepted and reversed ones are not; a unit may have 20 letters but not 21.
test.each([
  [
    { unit: " мм ", min: "-0,05", max: " 0,05" },
    { unit: "мм", min: -0.05, max: 0.05 },
  ],
  [
    { unit: "м".repeat(20), min: "1", max: "1" },
    { unit: "м".repeat(20), min: 1, max: 1 },
  ],
  [{ unit: "м".repeat(21), min: "1", max: "2" }, null],
  [{ unit: " ", min: "1", max: "2" }, null],
  [{ unit: "мм", min: "2", max: "1" }, null],
  [{ unit: "мм", min: "2" }, null],
  [undefined, null],
])("tolerance %j", (draft, tolerance) => {
  expect(readTolerance(draft)).toEqual(tolerance);
});

test("tolerances are written in Russian notation", () => {
  expect(toleranceText({ unit: "мм", min: 0.05, max: 0.1 })).toBe("от 0,05 до 0,1 мм");
  // The thousands are parted by no-break spaces.
  expect(toleranceText({ unit: "об/мин", min: -1000, max: 1234567.25 })).toBe(
    "от -1\u00a0000 до 1\u00a0234\u00a0567,25 об/мин",
  );
});
