/*
 * Checks how typed rates are read and which VAT rates are offered for a stored one.
 */
import { expect, test } from "vitest";
import { tariffBody, tariffError, vatOptions } from "./tariffRules";

test.each([
  ["2 500", 2500],
  ["2500,50", 2500.5],
  ["", null],
  ["две", undefined],
])("a rate typed as %j goes out as %s", (laborRate, sent) => {
  // The other texts are empty and read as null, so the labour rate alone decides whether there is
  // a body. For "две" there is none, and `?.` gives undefined.
  expect(tariffBody({ laborRate, partsMarkupPercent: "", vatRate: "" })?.laborRate).toBe(sent);
  expect(tariffError(laborRate, 2500)).toBe(sent === undefined ? "Только число, например 2500" : undefined);
});

test("20 % stays with those who have it", () => {
  const labels = (stored: number | null) => vatOptions(stored).map(({ label }) => label);
  expect(labels(22)).not.toContain("НДС 20%");
  expect(labels(20).slice(0, 3)).toEqual(["НДС 22%", "НДС 20%", "НДС 10%"]);
});
