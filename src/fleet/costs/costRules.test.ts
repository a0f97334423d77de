/*
 * Pins the cost rules with worked numbers: the cost of one request, the sums over a machine's
 * requests, the median, the unit key and the yearly trend. Prices and rates go in as roubles and
 * results come out as kopecks, while additions and compensation are kopecks from the start.
 */
import { expect, it } from "vitest";
import { type CostedRequest, costTrend, machineCost, median, requestCost, unitKey } from "./costRules";

const repair = (more: Partial<CostedRequest> = {}): CostedRequest => ({
  contracted: false,
  contractPrice: null,
  parts: [],
  engineerHours: null,
  laborRate: null,
  type: "REPAIR",
  createdAt: "2026-10-01T00:00:00Z",
  completedAt: null,
  ...more,
});
/**
 * 3 × 8.165 is 24.495 roubles, which becomes 2450 kopecks; with 50 of additions the materials come
 * to 2500. The part without a price adds nothing and is counted in unpricedParts.
 */
const parts = [
  { quantity: 3, unitPrice: 8.165 },
  { quantity: 1, unitPrice: null },
];
const additions = { materials: 50, labor: 7 };

it.each<[string, Partial<CostedRequest>, object]>([
  ["parts and additions", { parts, additions }, { materials: 2500, labor: 7, total: 2507, unpricedParts: 1 }],
  ["hours without a rate", { engineerHours: 4 }, { labor: 0, total: 0 }],
  ["hours and a rate", { engineerHours: 1.5, laborRate: 1000 }, { labor: 150_000, total: 150_000 }],
  [
    "a contractor",
    { contracted: true, contractPrice: 10.5, parts, additions },
    { materials: 0, labor: 0, contractor: 1050, total: 1050, unpricedParts: 0 },
  ],
  ["a contractor without a price", { contracted: true, parts }, { contractor: 0, total: 0 }],
])("the cost of %s", (_what, request, cost) => {
  expect(requestCost(repair(request))).toMatchObject(cost);
});

it("adds up what a machine cost", () => {
  const price = { contracted: true, contractPrice: 10 };
  // Two of the three failures are completed, after 27 and 57 hours: 84 hours are 3.5 days. The
  // last request ends before it was created, but as maintenance it stays out of the repair time.
  const requests = [
    repair({ ...price, completedAt: "2026-10-02T03:00:00Z" }),
    repair({ ...price, type: "WARRANTY", completedAt: "2026-10-03T09:00:00Z", compensation: 5000 }),
    repair({ type: "BREAKDOWN" }),
    repair({ ...price, type: "DIAGNOSTICS", completedAt: "2026-12-01T00:00:00Z" }),
    repair({ type: "MAINTENANCE", completedAt: "2026-09-01T00:00:00Z" }),
  ];
  // Three agreed prices of 1000 kopecks less 5000 of compensation give -2000. The failure cost
  // ignores compensation, and the open breakdown counts as a failure that costs 0.
  expect(machineCost(requests, 1000)).toMatchObject({
    total: -2000,
    requests: 5,
    failures: 3,
    failureCost: 2000,
    maintenance: 1,
    repairDays: 3.5,
    mtbfHours: 333,
    costPerHour: -2,
  });
  expect(machineCost(requests, 0)).toMatchObject({ mtbfHours: null, costPerHour: null, workedHours: 0 });
  // No failure is left to divide by, and 1000 kopecks over 10 hours make 100.
  expect(machineCost(requests.slice(3), 10)).toMatchObject({ mtbfHours: null, costPerHour: 100 });
});

it("finds the middle of a list, and one unit under its names", () => {
  // The middle two of 1, 2, 9, 10 have the mean 5.5, which rounds to 6.
  expect([median([3, 1, 2]), median([10, 9, 1, 2]), median([1, 2]), median([])]).toEqual([2, 6, 2, null]);
  expect(unitKey("  Счётчик   МОТОЧАСОВ ")).toBe(unitKey("счетчик моточасов"));
});

it.each<[string, [number, number, boolean?][], number | undefined]>([
  [
    "by a quarter",
    [
      [2025, 125],
      [2024, 100],
    ],
    undefined,
  ],
  [
    "by more",
    [
      [2024, 100],
      [2025, 126],
    ],
    26,
  ],
  [
    "while the latest year runs",
    [
      [2026, 9, true],
      [2025, 200],
      [2024, 100],
    ],
    100,
  ],
  [
    "over a gap",
    [
      [2025, 200],
      [2023, 100],
    ],
    undefined,
  ],
  [
    "from nothing",
    [
      [2025, 200],
      [2024, 0],
    ],
    undefined,
  ],
])("costs that rise %s", (_how, years, pct) => {
  // A year counts as whole unless its row says otherwise.
  const trend = costTrend(years.map(([year, total, partial = false]) => ({ year, total, partial })));
  expect(trend?.pct).toBe(pct);
  if (trend) expect(trend.last.year).toBe(2025);
});
