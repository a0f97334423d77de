/*
 * Checks the path from typed text to what is sent: row messages, the list of missing things, the
 * plain body and the named option. `work` gives a row that is valid by itself, so each case
 * changes only the field it is about.
 */
import { expect, test } from "vitest";
import type { EstimateOptionInput } from "../estimateRecords";
import { termError } from "../termError";
import {
  EMPTY_FORM,
  type EstimateRow,
  estimateBody,
  estimateLines,
  estimateOption,
  missingInRows,
  newRow,
  rowErrors,
} from "./estimateForm";

const work = (change: Partial<EstimateRow> = {}): EstimateRow => ({
  kind: "WORK",
  name: "Сварка",
  amount: "1 234,5",
  price: "0",
  ...change,
});

test("what is filled in makes the estimate", () => {
  // The untouched part adds no line and does not block the estimate. "1 234,5" is read as 1234.5,
  // and a date of blanks means no date.
  const rows = [work(), newRow("PART")];
  expect(estimateBody({ ...EMPTY_FORM, vat: "22", validUntil: " " }, rows)).toEqual({
    lines: [{ kind: "WORK", name: "Сварка", hours: 1234.5, rate: 0 }],
    vatRate: 22,
    comment: "",
    validUntil: null,
  });
});

// "1e999" is too large for a JavaScript number and counts as no number. The last case clears every
// field, which makes the row blank and therefore free of errors.
test.each([
  [{ amount: "6 ч" }, { amount: "Часы — числом" }],
  [{ kind: "PART", amount: "две" }, { amount: "Количество — числом" }],
  [{ price: "1e999" }, { price: "Сумма — числом" }],
  [{ price: "-5" }, { price: "Не меньше нуля" }],
  [{ name: "С" }, { name: "Что за работа" }],
  [
    { kind: "PART", name: "", amount: "", price: "5" },
    { name: "Что за запчасть", amount: "Больше нуля" },
  ],
  [{ amount: "" }, { amount: "Больше нуля" }],
  [{ name: " ", amount: "", price: "" }, {}],
] as const)("%j is said and keeps the estimate here", (change, errors) => {
  // `toEqual` ignores keys that are undefined, so only the messages present are compared.
  expect(rowErrors(work(change))).toEqual(errors);
  // The first row is valid, so the changed row alone decides whether the estimate can go.
  const isSendable = estimateBody(EMPTY_FORM, [work(), work(change)]) !== null;
  expect(isSendable).toBe(Object.keys(errors).length === 0);
});

test("an option joins under a name of its own, up to four", () => {
  const typed = { ...EMPTY_FORM, optionName: " Ремонт ", leadDays: "3" };
  const option = estimateOption(typed, [work()], []) as EstimateOptionInput;
  expect(option).toMatchObject({ name: "Ремонт", leadDays: 3, warrantyMonths: 0 });
  // Names are compared without regard to case, so this one is already taken.
  expect(estimateOption({ ...typed, optionName: "РЕМОНТ" }, [work()], [option])).toBeNull();
  const four = ["а1", "а2", "а3", "а4"].map((name) => ({ ...option, name }));
  // Three others leave room for a fourth; four do not.
  expect(estimateOption(typed, [work()], four.slice(1))).not.toBeNull();
  expect(estimateOption(typed, [work()], four)).toBeNull();
  expect(estimateOption({ ...typed, leadDays: "" }, [work()], [])).toBeNull();
  // 31 February has the right format but is no day, which is enough to stop the option.
  expect(estimateOption({ ...typed, validUntil: "31.02.2026" }, [work()], [])).toBeNull();
});

test.each([
  ["leadDays", "365", undefined],
  ["leadDays", "366", "Не больше 365"],
  ["leadDays", "0", "Больше нуля"],
  ["leadDays", "1,5", "Целое число"],
  ["warrantyMonths", "0", undefined],
  ["warrantyMonths", "", undefined],
] as const)("%s of %j: %s", (name, text, error) => {
  expect(termError(name, text)).toBe(error);
  // The computed key comes last and replaces the default, so the other term stays valid and the
  // tested one decides.
  const typed = { ...EMPTY_FORM, optionName: "Ремонт", leadDays: "3", [name]: text };
  expect(estimateOption(typed, [work()], []) === null).toBe(!!error);
});

test("the rows say what they still need, each thing once", () => {
  expect(missingInRows([newRow("WORK")])).toEqual(["работа или запчасть"]);
  // The hours come first because the first row lacks them; the second row lacks them too but adds
  // only its name. The blank part asks for nothing.
  expect(missingInRows([work({ amount: "" }), work({ name: "", amount: "0" }), newRow("PART")])).toEqual([
    "часы",
    "что сделать",
  ]);
});

test("an empty price keeps the estimate here, though the sum counts the row; a typed 0 goes", () => {
  const forgotten = [work({ price: "" }), work({ kind: "PART", price: " " })];
  expect(missingInRows(forgotten)).toEqual(["ставка", "цена"]);
  expect(estimateBody(EMPTY_FORM, forgotten)).toBeNull();
  // The same rows still count towards the running total, at a price of 0.
  expect(estimateLines(forgotten)).toMatchObject([{ rate: 0 }, { price: 0 }]);
});
