/*
 * Checks the path from typed texts to the numbers of the act: reading one text, adding up totals,
 * building the body that is sent, and fitting a rate. The tests share two parts with their prices
 * and a form that changes nothing, and vary them by spread copies, so none depends on another's
 * order.
 */
import { expect, test } from "vitest";
import { pricingSchema } from "@/model/requests/reviewBodies";
import {
  type AddedPartLine,
  buildPricingPayload,
  type CloseWorkForm,
  closeInputs,
  closeTotals,
  fitRateToPrice,
  parsePrice,
} from "./closeRules";

test.each([
  ["4200", 4200],
  ["4200,5", 4200.5],
  ["4\u00a0200.50", 4200.5],
  [" 0 ", 0],
  ["", null],
  ["4200,505", Number.NaN],
  ["1,000,50", Number.NaN],
  ["-10", Number.NaN],
  [",5", Number.NaN],
  ["5,", Number.NaN],
  ["1e3", Number.NaN],
])("%j reads as %s", (text, value) => {
  // toBe compares with Object.is, so a NaN matches NaN and is kept apart from the null of an empty
  // text.
  expect(parsePrice(text)).toBe(value);
});

const HOSE = "8a5e1f7c-3b0d-4c8e-9f21-5d6b7a8c9d01";
const OIL = "8a5e1f7c-3b0d-4c8e-9f21-5d6b7a8c9d02";
const parts = [
  { id: HOSE, name: "Рукав", article: "R-1", quantity: 1.5, unit: "м" },
  { id: OIL, name: "Масло", article: null, quantity: 4, unit: "л" },
];
const prices = { prices: { [HOSE]: "4200,50", [OIL]: "" }, laborRate: "3000" };
const own = { engineerHours: 2.5, engineerReport: "Заменил рукав, проверил" };
/**
 * Each text differs from the request only in form: "2,50" reads as 2.5 and the report is trimmed.
 * The oil's "0" is no usable quantity, so the part keeps its 4.
 */
const untouched: CloseWorkForm = {
  hours: "2,50",
  report: " Заменил рукав, проверил\n",
  quantities: { [HOSE]: "1,50", [OIL]: "0" },
  removed: [],
  added: [],
};
/**
 * The blank article becomes null, the blank unit "шт", and the price with three decimals can't be
 * read, so it becomes null too.
 */
const line: AddedPartLine = {
  key: "n1",
  name: " Хомут ",
  article: " ",
  quantity: "2",
  unit: "",
  price: "1,234",
};

test("totals are whole kopecks", () => {
  // 1.5 × 4200.50 is 6300.75 and 2.5 × 3000 is 7500; 20% of their sum, 13800.75, is 2760.15.
  expect(closeTotals(parts.slice(0, 1), 2.5, prices, 20)).toMatchObject({
    materials: 630_075,
    labor: 750_000,
    vat: 276_015,
    total: 1_656_090,
  });
  expect(closeTotals(parts, 2.5, { ...prices, laborRate: "" }, null)).toMatchObject({ labor: 0, vat: 0 });
});

test("what was not changed is not sent", () => {
  const body = buildPricingPayload(parts, prices, 22, untouched, own);
  expect(body).toEqual({
    laborRate: 3000,
    vatRate: 22,
    parts: [
      { id: HOSE, unitPrice: 4200.5 },
      { id: OIL, unitPrice: null },
    ],
  });
  expect(buildPricingPayload([], { prices: {}, laborRate: "" }, null)).toEqual({
    laborRate: null,
    vatRate: null,
    parts: [],
  });
});

test("changed works, removed parts and new lines reach the act and its totals", () => {
  const work: CloseWorkForm = {
    hours: "3",
    report: "Заменил рукав и хомуты, проверил",
    quantities: { [HOSE]: "2", [OIL]: "7" },
    removed: [OIL],
    added: [
      line,
      { ...line, partId: OIL, unit: "м", price: "" },
      { ...line, name: " " },
      { ...line, quantity: "0" },
    ],
  };
  // Of the four new lines two remain: the one without a name and the one with quantity 0 are
  // dropped. The 7 typed for the removed oil is dropped as well.
  const added = { name: "Хомут", article: null, quantity: 2, unit: "шт", unitPrice: null };
  const body = buildPricingPayload(parts, prices, 22, work, own);
  expect(body).toEqual({
    laborRate: 3000,
    vatRate: 22,
    engineerHours: 3,
    engineerReport: "Заменил рукав и хомуты, проверил",
    parts: [
      { id: OIL, remove: true },
      { id: HOSE, unitPrice: 4200.5, quantity: 2 },
      added,
      { ...added, unit: "м", partId: OIL },
    ],
  });
  expect(pricingSchema.safeParse(body).error).toBeUndefined();
  expect(closeInputs(parts, 2.5, prices, work)).toMatchObject({
    hours: 3,
    parts: [{ name: "Рукав", quantity: 2, unitPrice: 4200.5 }, { name: "Хомут" }, { name: "Хомут" }],
  });
});

test("hours of 0 charge no labour and are not sent", () => {
  const work = { ...untouched, hours: "0" };
  // The typed 0 replaces the request's 2.5 here, as only null falls back to them; the payload
  // leaves out any falsy hours.
  expect(closeTotals(parts, 2.5, prices, 22, work).labor).toBe(0);
  expect(buildPricingPayload(parts, prices, 22, work, own)).not.toHaveProperty("engineerHours");
});

test("a labour rate is fitted to an agreed total", () => {
  // The hose takes 6300.75 of the 20000; the remaining 13699.25 over 2.5 hours gives 5479.70. A
  // total of 6000 is below the parts alone, so no rate fits.
  expect(fitRateToPrice(20_000, parts, 2.5, prices, null)).toEqual({
    rate: 5479.7,
    hours: 2.5,
    diffKopecks: 0,
  });
  expect(fitRateToPrice(6000, parts, 2.5, prices, null)).toBeNull();
});
