/*
 * Checks the money rules of additions on small sample lines: line and grand totals, the text of a
 * line, the limit for signing on site and the kopecks of what is approved. A null price means "not
 * priced yet" and has to stay apart from a price of 0.
 */
import { expect, test } from "vitest";
import {
  additionLineTotal,
  additionPartUnitNet,
  additionTotals,
  approvedAdditionsKopecks,
  canSignOnSite,
  lineDetail,
} from "./additionRules";

const work = (hours: number, rate: number | null) => ({ kind: "WORK", hours, rate }) as const;
const part = (quantity: number, price: number | null) =>
  ({ kind: "PART", quantity, unit: "шт", price }) as const;

// In the third row 1000 with VAT is 819.672… without it; three of them make 2459.016, rounded to
// 2459.02, and VAT brings the total back to 3000. A unit price rounded first would give 2459.01.
test.each([
  [[], 22, { net: 0, vat: 0, total: 0 }],
  [[work(3, 1500), part(2, 1234.56)], 22, { net: 6969.12, vat: 1533.21, total: 8502.33 }],
  [[part(3, additionPartUnitNet(1000, 22))], 22, { net: 2459.02, vat: 540.98, total: 3000 }],
  // Each line is rounded before the sum.
  [[part(0.5, 0.01), part(0.5, 0.01)], null, { net: 0.02, vat: 0, total: 0.02 }],
  [[work(2, 2500), part(1, null)], 22, null],
])("the totals of %o with VAT %s", (lines, vatRate, totals) => {
  expect(additionTotals(lines, vatRate)).toEqual(totals);
});

test("the texts and totals of lines", () => {
  expect(additionLineTotal(part(3, null))).toBeNull();
  expect(additionLineTotal(part(3, 0))).toBe(0);
  expect(lineDetail(part(3, null))).toBe("3 шт");
  expect(lineDetail(work(1.5, 1800))).toBe("1.5 ч × 1\u00A0800\u00A0₽");
});

test.each([
  [50_000, 50_000, true],
  [50_000.01, 50_000, false],
  [null, 0, true],
  [50_000, null, true],
])("a total of %s is signed on site up to %s: %s", (total, limit, may) => {
  expect(canSignOnSite(total, limit)).toBe(may);
});

test("only approved additions count", () => {
  const additions = [
    { status: "APPROVED", net: 1234.5 },
    { status: "APPROVED", net: null },
    { status: "PENDING", net: 100 },
  ] as const;
  // 1234.5 roubles are 123 450 kopecks: a null net adds 0, and the pending 100 is left out.
  expect(approvedAdditionsKopecks(additions)).toBe(123_450);
});
