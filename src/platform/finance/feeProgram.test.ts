/*
 * Pins the fee rules at their edges: the last day of a month, the exact end of a term and a full
 * tier.
 */
import { expect, test } from "vitest";
import { dealFeePercent, feeProgramFreeUntil, nextFeeTier, overrideFeePercent } from "./feeProgram";

// A leap day has no match a year on, so 29 February ends on 28 February, while 28 February stays
// the 28th even in a leap year.
test.each([
  ["2024-01-31T09:00:00.000Z", "2025-01-31T09:00:00.000Z"],
  ["2024-02-29T10:00:00.000Z", "2025-02-28T10:00:00.000Z"],
  ["2023-02-28T23:59:59.000Z", "2024-02-28T23:59:59.000Z"],
])("the program year of a first deal at %s", (first, end) => {
  expect(feeProgramFreeUntil(new Date(first)).toISOString()).toBe(end);
});

const firstDealAt = new Date("2024-03-01T09:00:00Z");
const lastMoment = new Date("2025-03-01T08:59:59.999Z");
/**
 * Exactly the end of the program year, which is already outside it.
 */
const over = new Date("2025-03-01T09:00:00Z");

test.each([
  ["FREE", null, 0, 0],
  ["FREE", firstDealAt, 0, 5],
  ["EARLY", firstDealAt, 5, 7],
] as const)("the fee of %s with the first deal at %s", (tier, first, before, after) => {
  const membership = { tier, firstDealAt: first, removedAt: null };
  expect([lastMoment, over].map((at) => dealFeePercent(membership, at))).toEqual([before, after]);
  // Any removal date brings the standard fee, whatever the tier.
  expect(dealFeePercent({ ...membership, removedAt: over }, over)).toBe(7);
});

test("an agreed percent ends at its moment", () => {
  const override = { percent: 3, until: over };
  expect([lastMoment, over].map((at) => overrideFeePercent(override, at))).toEqual([3, null]);
  // An agreed 0 must come back as 0, not as null.
  expect(overrideFeePercent({ percent: 0, until: null }, over)).toBe(0);
});

test.each([
  [9, 20, "FREE"],
  [10, 19, "EARLY"],
  [10, 20, null],
])("with %i and %i places taken the next tier is %s", (free, early, tier) => {
  expect(nextFeeTier({ free, early })).toBe(tier);
});
