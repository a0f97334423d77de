/*
 * Checks isShort for one asked line of 3 filters, against a source that has 4 of them or no row at
 * all.
 */
import { expect, test } from "vitest";
import type { StockRefill, StockRow } from "@/model/parts/stockRecords";
import { isShort } from "./refillAnswer";

const line = { part: { id: "filter" }, quantity: 3 } as StockRefill["lines"][number];
const source = [{ part: { id: "filter" }, available: 4 }] as StockRow[];

test.each([
  ["nothing", {}, source, false],
  ["more than there is", { filter: "5" }, source, true],
  ["all there is", { filter: "4" }, source, false],
  ["nothing, and the warehouse has none", {}, [], true],
  ["none, and the warehouse has none", { filter: "" }, [], false],
])("the warning follows the typed quantity: %s", (_, typed, rows, short) => {
  // An untouched field sends the asked 3, which is short of 0 but not of 4; an emptied one sends
  // 0.
  expect(isShort(line, typed, rows)).toBe(short);
});
