/*
 * Checks the stock arithmetic on small in-memory rows: what warehouses leave uncovered for a
 * request, what to ask suppliers for and in which order, and where a repair's parts are.
 */
import { expect, test } from "vitest";
import { lowStockQuoteLines, repairPartReadiness, requestPartShortage } from "./stockRules";

const row = (id: string, available: number) => ({ warehouse: { id }, available });

// A balance below 0 covers nothing, so -2 and 1 cover 1 of 3. The request's own hold is added
// before that cut: -1 + 3 covers 2 and leaves 1. In the last case the hold is in a warehouse that
// is not offered, so it does not help.
test.each([
  [0, [], undefined, 0],
  [Number.NaN, [], undefined, 0],
  [2.5, [row("a", 1), row("b", 1)], undefined, 0.5],
  [3, [row("a", -2), row("b", 1)], undefined, 2],
  [3, [row("a", -1), row("b", 0)], { warehouseId: "a", quantity: 3 }, 1],
  [3, [row("b", 0)], { warehouseId: "a", quantity: 3 }, 3],
])("%s wanted of %j, own %j: %s are missing", (wanted, rows, own, missing) => {
  expect(requestPartShortage(wanted, rows, own)).toBe(missing);
});

const part = (name: string, unit: string, minQuantity: number | null, available: number | null) => ({
  id: name,
  article: name,
  name,
  unit,
  minQuantity,
  available,
  isActive: true,
});

test("prices are asked for what lacks most of its minimum first", () => {
  const { lines, more } = lowStockQuoteLines([
    part("масло", "л", 1, 2 / 3),
    part("смазка", "кг", 1, 0.7),
    part("фильтр", "шт", 3, 0.9),
    part("ёмкость", "шт", 3, -5),
    part("болт", "шт", 2, null),
    part("полон", "шт", 2, 2),
    part("без минимума", "шт", null, 0),
    { ...part("снят", "шт", 2, 0), isActive: false },
  ]);
  // The order follows the lacking share: 1 for the first two, whose tie the name breaks, then 2.1
  // / 3 = 0.7, 0.33 and 0.3. Pieces round up to whole ones, so 2.1 becomes 3, other units to
  // hundredths.
  expect(lines.map(({ name, quantity }) => [name, quantity])).toEqual([
    ["болт", 2],
    ["ёмкость", 3],
    ["фильтр", 3],
    ["масло", 0.34],
    ["смазка", 0.3],
  ]);
  expect(more).toBe(0);
  const many = lowStockQuoteLines(Array.from({ length: 51 }, (_, i) => part(String(i), "шт", 1, 0)));
  expect([many.lines.length, many.more]).toEqual([50, 1]);
});

test("a repair's parts: still reserved, on their way, with the engineer", () => {
  const figures = { reserved: 2, issued: 2, received: 2, requestedReturn: 2, returned: 0 };
  expect(repairPartReadiness([figures])).toEqual([]);
  // Still reserved is 3 - 1 + 0 = 2 and on its way 1 - 0 = 1; 0 received less 2 given back is cut
  // to 0.
  expect(repairPartReadiness([{ ...figures, reserved: 3, issued: 1, received: 0 }])).toMatchObject([
    { reserved: 2, beingIssued: 1, withEngineer: 0 },
  ]);
});
