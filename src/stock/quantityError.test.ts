/*
 * Checks a quantity against a stock of three, with a decimal comma and at both limits.
 */
import { expect, test } from "vitest";
import { quantityError } from "./quantityError";

test.each([
  ["3", undefined],
  ["2,5", undefined],
  ["3,5", "Не больше 3"],
  ["0", "Больше нуля"],
])("of three parts, %s can be taken: %s", (text, error) => {
  expect(quantityError(text, 3)).toBe(error);
});
