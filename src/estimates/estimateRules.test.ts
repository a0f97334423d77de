/*
 * Pins down the estimate rules with plain calls and no mocks: who may approve, how two versions
 * differ, which version came before, and how the budget label reads. Lines come from two small
 * builders, and a version is just lines with their summed total. Expected texts are compared after
 * the no-break spaces are turned into ordinary ones.
 */
import { describe, expect, test } from "vitest";
import type { Estimate, StoredEstimateLine } from "./estimateRecords";
import {
  canApproveEstimate,
  estimateAgreementBudgetLabel,
  estimateChangeLines,
  estimateVersionDiff,
  previousEstimate,
} from "./estimateRules";

const work = (name: string, hours = 2, rate = 1500) =>
  ({ kind: "WORK", name, hours, rate, total: hours * rate }) as const;
/**
 * Quantity is fixed at 1, so the total equals the price. Without an article the field is
 * undefined, which the diff must treat like null.
 */
const part = (name: string, article?: string | null, price = 100) =>
  ({ kind: "PART", name, article, quantity: 1, unit: "шт", price, total: price }) as const;
const version = (...lines: StoredEstimateLine[]) => ({
  lines,
  total: lines.reduce((sum, { total }) => sum + total, 0),
});
const plain = (text: string) => text.replaceAll("\u00A0", " ");

// The limit itself is still within a dispatcher's power and one kopeck above it is not; null means
// no limit. For a manager even a limit of 1 changes nothing.
test.each([
  ["DISPATCHER", 50_000, 50_000, true],
  ["DISPATCHER", 50_000.01, 50_000, false],
  ["DISPATCHER", 1e8, null, true],
  ["MANAGER", 1e8, 1, true],
  ["OWNER", 1, null, false],
  ["ENGINEER", 1, null, false],
] as const)("a %s decides on %s with the limit %s: %s", (role, total, limit, may) => {
  expect(canApproveEstimate(role, total, limit)).toBe(may);
});

describe("two versions", () => {
  test.each([
    ["the same lines moved", [work("А"), part("Б", null)], [part("Б"), work("А")], []],
    [
      "a work that takes longer",
      [work("Сварка", 2)],
      [work("Сварка", 3)],
      ["Изменили Сварка · 2 ч × 1 500 ₽ = 3 000 ₽ → 3 ч × 1 500 ₽ = 4 500 ₽"],
    ],
    [
      "a part known by its article under another name",
      [part("Рукав", "РВД-1")],
      [part("Шланг", " рвд-1 ")],
      ["Изменили Рукав → Шланг · 1 шт × 100 ₽ = 100 ₽ → 1 шт × 100 ₽ = 100 ₽"],
    ],
    [
      "one of two equal works taken out, a part put in",
      [work("А"), work("А")],
      [work("А"), part("А")],
      ["Добавили А · 1 шт × 100 ₽ = 100 ₽", "Убрали А · 2 ч × 1 500 ₽ = 3 000 ₽"],
    ],
  ])("%s", (_what, before, after, texts) => {
    // Argument order matters: older first, newer second. In the last case one of two equal works
    // is matched and the other is left as removed, while the part of the same name counts as added
    // because its kind differs.
    const diff = estimateVersionDiff(version(...before), version(...after));
    expect(estimateChangeLines(diff).map(plain)).toEqual(texts);
  });

  test("tell the difference of their totals to the kopeck", () => {
    // Plain subtraction gives -0.19999999999999998 here, so the exact -0.2 depends on the
    // rounding.
    expect(estimateVersionDiff({ lines: [], total: 0.3 }, { lines: [], total: 0.1 }).totalDelta).toBe(-0.2);
  });
});

test("the version before is the same contractor's, and a revised option names its own", () => {
  const one = (id: string, rest: object = {}) =>
    ({ id, option: null, external: false, contractor: { id: "a" }, ...rest }) as Estimate;
  const list = [
    one("revised", { option: {}, replacesOptionId: "option" }),
    one("new"),
    one("outside", { external: true, contractor: null }),
    one("option", { option: {} }),
    one("other", { contractor: { id: "b" } }),
    one("old"),
  ];
  // "new" passes over the outside estimate, the option and contractor "b" before it reaches "old".
  const before = list.map((_, index) => previousEstimate(list, index)?.id);
  expect(before).toEqual(["option", "old", undefined, undefined, undefined, undefined]);
});

test.each([
  [-1500, 2, "Превышение лимита по этой смете: 1 500 ₽ · открытых заявок без суммы: 2"],
  [300, 0, "Остаток после согласования: 300 ₽"],
])("an agreement with %s left", (remainingAfter, openUnpriced, text) => {
  expect(plain(estimateAgreementBudgetLabel({ remainingAfter, openUnpriced }))).toBe(text);
});
