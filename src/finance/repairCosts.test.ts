/*
 * Checks how the planned margin of an estimate is worked out from its lines, the planned costs and
 * an hourly rate, and when it stays null.
 */
import { expect, test } from "vitest";
import { estimatePlanMargin } from "./repairCosts";

const NONE = {
  hourlyRate: null,
  trip: null,
  subcontract: null,
  plannedLabor: null,
  plannedParts: null,
  plannedTrip: null,
  plannedSubcontract: 0,
};
const work = (hours: number) => ({ kind: "WORK", hours }) as const;
const part = { kind: "PART" } as const;

test("the planned margin of an estimate", () => {
  // Labour is 2.5 × 1200.5 = 3001.25; with parts and trip the costs are 8701.75, and 15 000 less
  // that leaves 6298.25.
  const inputs = { ...NONE, plannedParts: 4200.5, plannedTrip: 1500 };
  const plan = estimatePlanMargin(15_000, [work(2.5), part], inputs, 1200.5);
  expect(plan).toMatchObject({ values: { labor: 3001.25 }, costs: 8701.75, missing: [], margin: 6298.25 });
});

// A null plan is missing, while a trip of 0 counts as planned. An estimate without lines has no
// margin, even with nothing missing.
test.each([
  ["no rate and no trip", [work(2)], NONE, { missing: ["Труд", "Выезд"], costs: 0, margin: null }],
  ["parts without a plan", [part], { ...NONE, plannedTrip: 1 }, { missing: ["Запчасти"], margin: null }],
  ["no lines", [], { ...NONE, plannedTrip: 1 }, { missing: [], costs: 1, margin: null }],
  ["planned labour", [work(2)], { ...NONE, plannedLabor: 7, plannedTrip: 0 }, { costs: 7, margin: 93 }],
])("with %s", (_what, lines, inputs, plan) => {
  expect(estimatePlanMargin(100, lines, inputs, null)).toMatchObject(plan);
});
