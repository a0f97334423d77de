/*
 * Pins the exact text of formatRub, dash, sign and rounding included.
 */
import { expect, test } from "vitest";
import { formatRub } from "./roubles";

test.each([
  [null, "—"],
  [1500, "1 500 ₽"],
  [1234.5, "1 234,50 ₽"],
  [-1234567.07, "-1 234 567,07 ₽"],
  [2.9999999999999996, "3 ₽"],
  [-0.004, "0 ₽"],
])("%s", (amount, text) => {
  // The table's plain spaces stand for the no-break ones in the output.
  expect(formatRub(amount)).toBe(text.replaceAll(" ", "\u00A0"));
});
