/*
 * Pins the money rules: rounding to whole kopecks, totals with VAT, the choice of rates,
 * formatting, and the search for a labour rate that meets an agreed total. Inputs are mostly
 * roubles and results kopecks, so the expected numbers look a hundred times larger. The fitted
 * rates are fed back through computeTotals, which ties the search to the real calculation.
 */
import { expect, test } from "vitest";
import {
  agreedPriceTotals,
  computeTotals,
  effectiveLaborRate,
  effectiveVatRate,
  fitDifferenceNote,
  formatMoney,
  formatMoneyWithCurrency,
  laborRateForTotal,
  laborTotal,
  lineTotal,
  toKopecks,
  vatAmount,
  vatChoices,
  vatLabel,
} from "./money";

// 1.005 and 8.165 fall just under half a kopeck in floating point and still must go up. Below zero
// a half also goes upward, so -100.5 becomes -100.
test.each([
  [1.005, 101],
  [8.165, 817],
  [0.1 + 0.2, 30],
  [1.00499, 100],
  [-1.005, -100],
  [-0.005, 0],
])("%s roubles are %i kopecks", (roubles, kopecks) => {
  expect(toKopecks(roubles)).toBe(kopecks);
});

test("lines, labour and VAT round half a kopeck upward", () => {
  expect(lineTotal(3, 33.335)).toBe(10_001);
  expect(laborTotal(0.35, 0.1)).toBe(4);
  expect(vatAmount(25, 10)).toBe(3);
  expect(vatAmount(25, null)).toBe(0);
});

test("totals", () => {
  const parts = [
    { quantity: 2, unitPrice: 4200.5 },
    { quantity: 1, unitPrice: null },
  ];
  // 8401 and 4500 roubles make the subtotal; 22% of 1 290 100 is 283 822. The part without a price
  // is counted, not summed.
  expect(computeTotals({ parts, hours: 1.5, laborRate: 3000, vatRate: 22 })).toEqual({
    materials: 840_100,
    labor: 450_000,
    subtotal: 1_290_100,
    vat: 283_822,
    total: 1_573_922,
    hasPricing: true,
    unpricedParts: 1,
  });
  const unpriced = { parts: parts.slice(1), hours: 2, laborRate: null, vatRate: 22 } as const;
  expect(computeTotals(unpriced)).toMatchObject({ total: 0, hasPricing: false, unpricedParts: 1 });
  // An addition alone counts as pricing and bears VAT: 1000 + 220.
  expect(computeTotals({ ...unpriced, extra: 1000 })).toMatchObject({ total: 1220, hasPricing: true });
});

test("an agreed price holds its VAT and the additions", () => {
  // The VAT is taken out of the price, not put on top: 1 220 000 × 22 / 122 = 220 000. The
  // additions then come off the subtotal.
  expect(agreedPriceTotals(12_200, 22, 50_000)).toEqual({
    total: 1_220_000,
    vat: 220_000,
    subtotal: 1_000_000,
    agreedBase: 950_000,
    extra: 50_000,
  });
  expect(agreedPriceTotals(100, null, 0)).toMatchObject({ vat: 0, agreedBase: 10_000 });
});

test("rates in force", () => {
  expect(effectiveLaborRate(null, 0, 3000)).toBe(0);
  expect(effectiveLaborRate(null, undefined, null)).toBeNull();
  expect(effectiveVatRate("SELF_EMPLOYED", 22, 22)).toBeNull();
  // A rate of 0 is a given rate and must not fall through to the company's.
  expect(effectiveVatRate("LEGAL", 0, 22)).toBe(0);
  expect(effectiveVatRate("LEGAL", null, 20)).toBe(20);
  // An unlisted rate ends as no VAT; the company's 20 doesn't replace it.
  expect(effectiveVatRate("LEGAL", 18, 20)).toBeNull();
});

test("20% VAT is offered only where it is set", () => {
  expect(vatChoices(20)).toEqual([22, 20, 10, 7, 5, 0, null]);
  expect(vatChoices(null)).toEqual([22, 10, 7, 5, 0, null]);
  expect([null, 0, 22].map(vatLabel)).toEqual(["Без НДС", "НДС 0%", "НДС 22%"]);
});

// In the -5 row the rouble part is 0, so the minus has to come from the whole amount.
test.each([
  [0, "0,00"],
  [123_456, "1\u00A0234,56"],
  [100_000_000, "1\u00A0000\u00A0000,00"],
  [-5, "−0,05"],
  [-150, "−1,50"],
])("%i kopecks", (kopecks, text) => {
  expect(formatMoney(kopecks)).toBe(text);
  expect(formatMoneyWithCurrency(kopecks)).toBe(`${text} ₽`);
});

// Over 3 hours without VAT, 3333.33 gives 9999.99 and the next kopeck 10 000.02, so missing by one
// kopeck is the best possible.
test.each([
  // wanted total, hours, VAT, materials, rate, kopecks missed
  [10_000, 3, 22, 0, 2732.24, 0],
  [10_000, 3, null, 0, 3333.33, -1],
  [10_000, 2, null, 4000, 3000, 0],
])("a rate for %i roubles over %i hours", (total, hours, vatRate, materials, rate, missed) => {
  const work = { parts: [{ quantity: 1, unitPrice: materials }], hours, vatRate: vatRate as 22 | null };
  expect(laborRateForTotal({ ...work, total })).toBe(rate);
  expect(computeTotals({ ...work, laborRate: rate }).total - toKopecks(total)).toBe(missed);
});

test("no rate without hours or when the materials take it all", () => {
  const parts = [{ quantity: 1, unitPrice: 100 }];
  expect(laborRateForTotal({ total: 1000, parts, hours: 0, vatRate: null })).toBeNull();
  // The materials equal the wanted total, which leaves 0 for labour.
  expect(laborRateForTotal({ total: 100, parts, hours: 1, vatRate: null })).toBeNull();
});

test("the note about a missed total", () => {
  expect(fitDifferenceNote(0, 2)).toBeNull();
  expect(fitDifferenceNote(-1, 2.5)).toBe(
    "Итог на 1 копейку меньше договорной цены: при 2,5 ч ставка в копейках ровно не делится. Нужна ровная сумма — поправьте нормо-часы.",
  );
  expect(fitDifferenceNote(12, 3)).toContain("на 12 копеек больше");
});
