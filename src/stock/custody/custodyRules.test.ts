/*
 * Checks the custody rules as plain functions, without rendering: which typed quantities may move,
 * when an inspection or a shortage can be sent, when a full return is asked about, and how a
 * visit's row reads. The cases share one row, and change its limits where a rule depends on them.
 */
import { expect, test } from "vitest";
import type { StockCustody, StockCustodyInput, StockCustodyRow } from "@/model/parts/requestStockBodies";
import {
  disputedQuantity,
  inspectionFrom,
  isInspected,
  mayMove,
  partOf,
  receivedError,
  returnQuestion,
  rowLines,
} from "./custodyRules";

/**
 * Only ISSUE and RECEIVE have limits here, so the other actions are unbounded. The cast allows
 * fields that these rules do not need to be left out.
 */
const row = {
  name: "Фильтр",
  warehouse: "Главный",
  lot: null,
  unit: "шт",
  reserved: 1234.5,
  issued: 2,
  received: 2,
  requestedReturn: 1,
  returned: 0,
  actionLimits: { ISSUE: 3, RECEIVE: 2 },
} as StockCustodyRow;

// An empty field passes because it means all there is; 3 passes and 3.01 fails because the limit
// itself is included.
test.each([
  ["", true],
  [" 1,5 ", true],
  ["3", true],
  ["3.01", false],
  ["0", false],
  ["-1", false],
  ["всё", false],
])("issuing %j of 3", (typed, may) => {
  expect(mayMove(row, "ISSUE", typed)).toBe(may);
  // Nothing bounds an action without a limit.
  expect(mayMove(row, "ACCEPT_RETURN", "5000")).toBe(true);
});

// No damage needs neither reason nor photo and sends nothing. Damage of 1 needs both, and the
// reason is sent trimmed.
test.each([
  ["", "", null, true, undefined],
  ["0", "", null, true, undefined],
  ["много", "Трещина", "photo", false, undefined],
  ["1", "Тр", "photo", false, undefined],
  ["1", "Трещина", null, false, undefined],
  ["1", " Трещина ", "photo", true, { damaged: 1, reason: "Трещина", photoId: "photo" }],
])("inspection: %j damaged, %j, photo %j", (damaged, reason, photoId, complete, sent) => {
  expect(isInspected({ damaged, reason }, photoId)).toBe(complete);
  // What would be sent is compared only for complete inspections.
  if (complete) expect(inspectionFrom({ damaged, reason }, photoId)).toEqual(sent);
});

test.each([
  ["0", "нет двух", 0],
  ["1", "нет двух", 1],
  ["2", "нет двух", null],
  ["", "нет двух", null],
  ["1", " не ", null],
])("received %j of 2, %j", (received, note, quantity) => {
  expect(disputedQuantity(row, received, note)).toBe(quantity);
  // Without a RECEIVE limit the bound falls to 0, so no quantity is less than it and nothing can
  // be disputed.
  expect(disputedQuantity({ ...row, actionLimits: {} }, received, note)).toBeNull();
});

// An empty field shows no error, yet disputedQuantity still gives null for it. A 2 is refused
// because it is all that was issued.
test.each([
  ["", undefined],
  ["1", undefined],
  ["2", "Меньше 2. Детали другой партии не считаются"],
  ["два", "Введите число"],
])("received %j of 2 says %j", (received, error) => {
  expect(receivedError(row, received)).toBe(error);
});

test.each([
  [{ action: "REQUEST_RETURN" }, { REQUEST_RETURN: 2 }, "Вернуть всё: 2 шт?"],
  [{ action: "REQUEST_RETURN" }, undefined, "Вернуть всё?"],
  [{ action: "REQUEST_RETURN", quantity: 1 }, { REQUEST_RETURN: 2 }, undefined],
  [{ action: "ACCEPT_RETURN" }, { ACCEPT_RETURN: 2 }, undefined],
])("%j with the limits %j asks %j", (step, actionLimits, title) => {
  const custody = { rows: [{ ...row, actionLimits }] } as StockCustody;
  const question = returnQuestion(custody, { ...partOf(row), ...step } as StockCustodyInput);
  // The rule answers false where nothing is asked, which is turned into undefined to match the
  // table.
  expect(question ? question.title : undefined).toBe(title);
});

test("a visit's row says what is planned", () => {
  const texts = rowLines(row, true).map((line) => (line && typeof line === "object" ? line.text : line));
  // Left to issue is 1234.5 − 2 + 0 = 1232.5. Thousands are parted by a no-break space, which an
  // ordinary space in the expected text would not match.
  expect(texts.slice(0, 3)).toEqual([
    "Фильтр · Главный",
    "В плане 1\u00A0234.5 · осталось выдать 1\u00A0232.5 шт",
    "Выдано 2 · получено 2 · к возврату 1 · принято на склад 0 шт",
  ]);
});
