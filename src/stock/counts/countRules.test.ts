/*
 * Pins the rules that turn a typed cell into a request, and those that tell from a later sheet
 * whether a change went through. The cases build on one draft sheet at version 4, with C7 and C8
 * counted, and override just the fields they are about.
 */
import { expect, test } from "vitest";
import type { StockCellCount } from "@/model/parts/cellCounts";
import { type CountStep, countedCell, editOf, isChangedSo, isCounted, sheetLines } from "./countRules";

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
/**
 * A null correction marks a cell still to be counted again; a number marks one that has been.
 */
const recounts = (corrected: number | null) => [
  {
    reason: "Ещё раз",
    returnedAt: "2026-05-12T08:30:00Z",
    cells: [{ code: "C8", quantity: 7.1, corrected }],
  },
];
/**
 * As many as 200 lines, so that one more cell makes 201.
 */
const full = Array.from({ length: 200 }, (_, index) => ({ code: `К${index}`, quantity: 1 }));

test("a cell typed again takes the place of the one known, at the end", () => {
  // The trimmed c7 matches C7 whatever the case, so the old line goes and the new one is added
  // with the spelling typed. The space and the comma in the quantity are read as 1812.5.
  expect(editOf(sheet(), countedCell(sheet(), { code: " c7 ", quantity: "1 812,5" })!)).toEqual({
    action: "SAVE",
    version: 4,
    lines: [
      { code: "C8", quantity: 7.1 },
      { code: "c7", quantity: 1812.5 },
    ],
  });
});

// The last two rows type a plain 1: the sheet that would result is refused, with 201 lines in one
// and 1,000,000 already counted in C8 in the other.
test.each([
  ["-1", {}],
  ["1,005", {}],
  ["1000001", {}],
  ["пять", {}],
  ["", {}],
  ["1", { lines: full }],
  ["1", { lines: [{ code: "C8", quantity: 1_000_000 }] }],
])("%j can't be kept", (quantity, more) => {
  expect(countedCell(sheet(more), { code: "C9", quantity })).toBeNull();
});

test("after a return only the named cells are counted, and all of them", () => {
  const returned = sheet({ recounts: recounts(null) });
  expect(editOf(returned, countedCell(returned, { code: "C8", quantity: "6" })!)).toEqual({
    action: "RECOUNT",
    version: 4,
    code: "C8",
    quantity: 6,
  });
  // C7 is a line of the sheet, but the last return doesn't name it.
  expect(countedCell(returned, { code: "C7", quantity: "6" })).toBeNull();
  expect([isCounted(returned), isCounted(sheet({ recounts: recounts(6) }))]).toEqual([false, true]);
  expect(isCounted(sheet({ lines: [] }))).toBe(false);
});

test("the difference has no more decimals than the quantities", () => {
  // 3 + 7.1 is 10.1, and 1010 - 1000 hundredths make 0.1.
  expect(sheetLines(sheet())[1]).toBe("По учёту 10 · По ячейкам 10.1 · Разница 0.1 шт");
});

// The sheet before is at version 4. The approved row stays at 4, so its new status proves nothing,
// while the others move to 5.
test.each<[string, CountStep, Partial<StockCellCount>, boolean]>([
  ["handed in", { action: "SUBMIT", allCellsCounted: true }, { status: "SUBMITTED" }, true],
  ["approved before the press", { action: "APPROVE" }, { status: "APPROVED", version: 4 }, false],
  ["saved", { action: "COUNT", code: "c9", quantity: 1 }, { lines: [{ code: "C9", quantity: 1 }] }, true],
  ["saved otherwise by a colleague", { action: "COUNT", code: "C9", quantity: 1 }, {}, false],
  ["taken out", { action: "REMOVE", code: "C7" }, { lines: [] }, true],
  ["sent back", { action: "RETURN", reason: "Ещё раз ", codes: ["C8"] }, { recounts: recounts(null) }, true],
])("a change whose answer was lost shows in the sheet: %s", (_, step, now, shows) => {
  expect(isChangedSo(sheet({ version: 5, ...now }), sheet(), step)).toBe(shows);
});
