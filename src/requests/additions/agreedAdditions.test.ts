/*
 * Checks when approved additions are listed beside a request, and in which words. One approved
 * addition is varied and read by two functions: the first gives a line with the sum, the second
 * the reason and the names of the works without it.
 */
import { expect, test } from "vitest";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { additionsToReport, agreedAdditions } from "./agreedAdditions";

const PIN = {
  status: "APPROVED",
  reason: "Изношен палец стрелы",
  total: 36_600,
  vat: 6600,
  lines: [{ name: "Замена пальца" }, { name: "Палец стрелы" }],
};
/**
 * `addition` is spread last and so overrides PIN. With the default null price the approved
 * additions are listed.
 */
const seen = (addition: object, price: number | null = null) =>
  ({ source: { price }, additions: [{ ...PIN, ...addition }] }) as unknown as RequestDetail;

test.each<[change: object, lines: string[]]>([
  [{}, ["Согласовано дополнительно: 36 600 ₽ с НДС — Изношен палец стрелы"]],
  [{ vat: 0 }, ["Согласовано дополнительно: 36 600 ₽ — Изношен палец стрелы"]],
  [{ total: 0, vat: 0 }, ["Согласовано дополнительно: 0 ₽ — Изношен палец стрелы"]],
  [{ total: null, vat: null }, ["Согласовано дополнительно: Изношен палец стрелы"]],
  [{ status: "PENDING" }, []],
  [{ movedTo: { id: "next", number: "KV-2" } }, []],
])("what was agreed on beside the request, with %j", (change, lines) => {
  // Sums are formatted with non-breaking spaces; \s matches those too, so the expected texts can
  // be typed with plain ones.
  expect(agreedAdditions(seen(change)).map((line) => String(line).replace(/\s/g, " "))).toEqual(lines);
});

test("the engineer reads which works they are, and no sum", () => {
  expect(additionsToReport(seen({}))).toEqual([
    "Согласовано дополнительно: Изношен палец стрелы",
    { text: "Замена пальца, Палец стрелы", kind: "caption" },
  ]);
});

test("a price from the exchange takes them in by itself", () => {
  // The addition is still approved here; the price of 500 alone empties both lists.
  expect(agreedAdditions(seen({}, 500))).toEqual([]);
  expect(additionsToReport(seen({}, 500))).toEqual([]);
});
