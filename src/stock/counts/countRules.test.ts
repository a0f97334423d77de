import { expect, test } from "vitest";
import type { StockCellCount, StockCellCountEdit } from "@/model/parts/cellCounts";
import { cellEdit, isChangedSo, isCounted, sheetLines } from "./countRules";

const sheet = (more: Partial<StockCellCount> = {}): StockCellCount => ({
  id: "sheet",
  status: "DRAFT",
  version: 4,
  part: { article: "ФТ", name: "Фильтр", unit: "шт" },
  warehouse: { name: "Склад" },
  lot: null,
  expected: 10,
  lines: [
    { code: "C7", quantity: 3 },
    { code: "C8", quantity: 7.1 },
  ],
  ...more,
});
const recounts = (corrected: number | null) => [
  {
    reason: "Ещё раз",
    returnedAt: "2026-05-12T08:30:00Z",
    cells: [{ code: "C8", quantity: 7.1, corrected }],
  },
];
const full = Array.from({ length: 200 }, (_, index) => ({ code: `К${index}`, quantity: 1 }));

test("a cell typed again takes the place of the one known, at the end", () => {
  expect(cellEdit(sheet(), { code: " c7 ", quantity: "12,5" })).toEqual({
    action: "SAVE",
    version: 4,
    lines: [
      { code: "C8", quantity: 7.1 },
      { code: "c7", quantity: 12.5 },
    ],
  });
});

test.each([
  ["-1", {}],
  ["1,005", {}],
  ["1000001", {}],
  ["пять", {}],
  ["", {}],
  ["1", { lines: full }],
  ["1", { lines: [{ code: "C8", quantity: 1_000_000 }] }],
])("%j can't be kept", (quantity, more) => {
  expect(cellEdit(sheet(more), { code: "C9", quantity })).toBeNull();
});

test("after a return only the named cells are counted, and all of them", () => {
  const returned = sheet({ recounts: recounts(null) });
  expect(cellEdit(returned, { code: "C8", quantity: "6" })).toEqual({
    action: "RECOUNT",
    version: 4,
    code: "C8",
    quantity: 6,
  });
  expect(cellEdit(returned, { code: "C7", quantity: "6" })).toBeNull();
  expect([isCounted(returned), isCounted(sheet({ recounts: recounts(6) }))]).toEqual([false, true]);
  expect(isCounted(sheet({ lines: [] }))).toBe(false);
});

test("the difference has no more decimals than the quantities", () => {
  expect(sheetLines(sheet())[1]).toBe("По учёту 10 · По ячейкам 10.1 · Разница 0.1 шт");
});

test.each<[string, StockCellCountEdit, Partial<StockCellCount>, boolean]>([
  [
    "handed in",
    { action: "SUBMIT", version: 4, lines: [], allCellsCounted: true },
    { status: "SUBMITTED" },
    true,
  ],
  ["approved before the press", { action: "APPROVE", version: 5 }, { status: "APPROVED" }, false],
  [
    "saved",
    { action: "SAVE", version: 4, lines: [{ code: "c9", quantity: 1 }] },
    { lines: [{ code: "C9", quantity: 1 }] },
    true,
  ],
  [
    "saved otherwise by a colleague",
    { action: "SAVE", version: 4, lines: [{ code: "C9", quantity: 1 }] },
    {},
    false,
  ],
  [
    "sent back",
    { action: "RETURN", version: 4, reason: "Ещё раз ", codes: ["C8"] },
    { recounts: recounts(null) },
    true,
  ],
])("a change whose answer was lost shows in the sheet: %s", (_, edit, now, shows) => {
  expect(isChangedSo(sheet({ version: 5, ...now }), edit)).toBe(shows);
});
