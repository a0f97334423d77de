/*
 * Pins the edges: the warning begins at exactly 30 days, and a list is stale only after 60, not at
 * 60.
 */
import { expect, test } from "vitest";
import { ownPriceListAge } from "./priceListAge";

test.each([
  [29, undefined],
  [30, "warn"],
  [60, "warn"],
  [60.001, "stale"],
])("a price list after %d days", (days, level) => {
  const uploaded = new Date("2027-01-01T00:00:00Z");
  const now = new Date(uploaded.getTime() + days * 86_400_000);
  expect(ownPriceListAge(uploaded, now)?.level).toBe(level);
});
