/*
 * Checks how a reservation fits into the parts a request already has, how much of a warehouse's
 * stock it may take and what the form begins with. Small builders make request lines that differ
 * just in the fields a case is about. Each case of the table gives the lines before and the list
 * to be sent after, in order, with the reservation last.
 */
import { expect, test } from "vitest";
import type { StockRow } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { partChoices, plannedWith, presetFor, reservableFrom } from "./reserveRules";

/**
 * A line of 2 that is not issued, unless the case says otherwise; a null partId stands for a line
 * typed by hand.
 */
const line = (partId: string | null, more: Partial<RequestPart> = {}) =>
  ({
    partId,
    article: null,
    name: "Фильтр",
    unit: "шт",
    quantity: 2,
    issuedAt: null,
    ...more,
  }) as RequestPart;
/**
 * A line held in one of the company's own warehouses, for the same part that is reserved below.
 */
const held = (warehouseId: string, more: Partial<RequestPart> = {}) =>
  line("p", { source: "STOCK", warehouseId, ...more });

const reservation = { partId: "p", warehouseId: "a", lotId: null, quantity: 5 };
/**
 * The reservation as it is sent: its null lot is left out.
 */
const added = { partId: "p", warehouseId: "a", quantity: 5 };
/**
 * A line that stays goes out in this short form, without its name or unit. One that doesn't come
 * from stock gets a null warehouse, even if it had one.
 */
const kept = (warehouseId: string | null, more = {}) => ({ partId: "p", warehouseId, quantity: 2, ...more });

test.each<[string, RequestPart[], object[]]>([
  ["the part's only line gives way, wherever it comes from", [line("p", { source: "CUSTOMER" })], [added]],
  ["of several, the same one gives way", [held("b"), held("a")], [kept("b"), added]],
  ["none matches: all stay", [held("b"), held("c")], [kept("b"), kept("c"), added]],
  [
    "another lot is another line",
    [held("a", { lotId: "l" }), held("b")],
    [kept("a", { lotId: "l" }), kept("b"), added],
  ],
  ["issued and typed lines take no part", [held("a", { issuedAt: "2026-01-01" }), line(null)], [added]],
  [
    "other parts stay",
    [line("q", { source: "SUPPLIER", warehouseId: "x" })],
    [{ partId: "q", warehouseId: null, quantity: 2 }, added],
  ],
])("%s", (_, parts, planned) => {
  expect(plannedWith(reservation, parts)).toEqual(planned);
});

test("what the request holds in a warehouse counts as free there", () => {
  const row = (id: string, available: number) =>
    ({ part: { id: "p" }, warehouse: { id }, available }) as StockRow;
  // 0 free and 2 held in the same warehouse make 2.
  expect(reservableFrom(row("a", 0), [held("a")])).toBe(2);
  // The 2 held in another warehouse don't count here, and -1 free gives 0, not a negative limit.
  expect(reservableFrom(row("b", -1), [held("a")])).toBe(0);
  // Plain addition would give 0.7999999999999999, and a typed 0,8 would then be over the limit.
  expect(reservableFrom(row("a", 0.7), [held("a", { quantity: 0.1 })])).toBe(0.8);
});

test("a chosen part begins as the request has it", () => {
  const parts = [line("p", { source: "SUPPLIER", quantity: 1 }), held("a", { quantity: 2.5, lotId: "l" })];
  // The line held in stock wins over the supplier's, though it comes second, and its quantity is
  // written with a comma for the field.
  expect(presetFor("p", parts)).toEqual({ quantity: "2,5", warehouseId: "a", lotId: "l" });
  // A part the request doesn't have begins with one piece and no warehouse.
  expect(presetFor("q", parts)).toEqual({ quantity: "1", warehouseId: null, lotId: null });
  // Without a search both lines are offered, although they name the same part.
  expect(partChoices("", undefined, parts)).toHaveLength(2);
});
