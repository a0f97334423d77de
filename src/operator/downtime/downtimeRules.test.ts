/*
 * Pins a downtime's wording: 21 takes the form of 1, and a zero cost is still shown.
 */
import { expect, test } from "vitest";
import { downtimeLabel } from "./downtimeRules";

test.each([
  [1, null, "1 сутки"],
  [21, null, "21 сутки"],
  [2, null, "2 суток"],
  [11, 0, "11 суток · 0 ₽"],
])("a downtime of %i days at %s reads %s", (days, cost, text) => {
  expect(downtimeLabel({ days, cost }).replace(/\s/g, " ")).toBe(text);
});
