/*
 * Checks when an act counts as exceeding its estimate and how planned and actual lines are paired.
 * The helpers build short lines and turn each resulting row into one string, so a case shows
 * label, status and actual figures together.
 */
import { expect, test } from "vitest";
import {
  type EstimateActLine,
  estimateActualLine,
  estimateActualText,
  estimateOverrun,
  reconcileEstimateLines,
} from "./actComparison";

// The limit itself is still allowed: 110 is not above 100 plus 10 percent, while 110.01 is and
// gives the full difference of 10.01.
test.each([
  [110, 100, null],
  [110.01, 100, 10.01],
  [null, 100, null],
])("an act of %s for an estimate of %s exceeds it by %s", (actual, approved, overrun) => {
  expect(estimateOverrun(actual, approved)).toBe(overrun);
});

const work = (name: string, quantity: number | null, total: number | null = null): EstimateActLine => ({
  kind: "WORK",
  name,
  unit: "ч",
  quantity,
  total,
});
const part = (article: string, quantity: number, total: number) =>
  estimateActualLine({ kind: "PART", name: "Рукав", article, quantity, unit: "шт", price: total / quantity });

const rows = (planned: EstimateActLine[], actual: EstimateActLine[], hoursPerWork = true) =>
  reconcileEstimateLines(planned, actual, hoursPerWork).map(
    ({ label, status, actual: row }) => `${label}: ${status}, ${estimateActualText(row)}`,
  );

test("parts on several lines of the act count as one row", () => {
  // 0.1 + 0.2 is not exactly 0.3 in floating point, so SAME depends on the sum being rounded.
  const bought = [part("РВД-1", 1, 0.1), part(" рвд-1", 2, 0.2), part("Ф-9", 1, 5)];
  expect(rows([part("РВД-1", 3, 0.3), part("К-2", 1, 7)], bought)).toEqual([
    "РВД-1 · Рукав: SAME, 3 шт · 0,30\u00A0₽",
    "К-2 · Рукав: REMOVED, —",
    "Ф-9 · Рукав: ADDED, 1 шт · 5\u00A0₽",
  ]);
});

test("works are compared only where the act has their hours", () => {
  const planned = [work("Сварка", 2, 3000), work("Мойка", 1, 100)];
  expect(rows(planned, [work("СВАРКА ", 3, 3000), work("Мойка", null)])).toEqual([
    "СВАРКА : CHANGED, 3 ч · 3\u00A0000\u00A0₽",
    "Мойка: UNALLOCATED, Часы не разбиты по работам",
  ]);
  // A work that was never planned is ADDED even without hours.
  expect(rows([], [work("Мойка", null)])).toEqual(["Мойка: ADDED, Часы не разбиты по работам"]);
  expect(rows(planned.slice(1), [], false)).toEqual(["Мойка: UNALLOCATED, —"]);
});
