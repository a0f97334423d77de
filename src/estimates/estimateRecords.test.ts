/*
 * Checks what the estimate schemas accept and what they turn it into. The two sample lines hold
 * blanks, nulls and numbers as text, so valid cases also exercise the clean-up. Refused cases
 * compare either the first message or only the outcome.
 */
import { expect, test } from "vitest";
import {
  estimateLineNotesSchema,
  estimateOptionRevisionSchema,
  estimateOptionsSchema,
  estimateSchema,
} from "./estimateRecords";

const part = { kind: "PART", name: "Рукав", quantity: 1, price: null };
const work = { kind: "WORK", name: "Сварка", hours: "1.5", rate: "" };

test("blank fields of an estimate are cleared and typed numbers read", () => {
  // Strict equality also notices keys set to undefined, so an estimate without `validUntil` must
  // come out without that key. The missing unit becomes "шт".
  expect(estimateSchema.parse({ lines: [{ ...part, article: "  " }, work], comment: " " })).toStrictEqual({
    lines: [
      { kind: "PART", name: "Рукав", article: null, quantity: 1, unit: "шт", price: 0 },
      { kind: "WORK", name: "Сварка", hours: 1.5, rate: 0 },
    ],
    vatRate: null,
    comment: null,
  });
});

// A decimal comma is refused here, though the editor's form reads it. Hours of null get the
// message for too small a number, and " Р " fails because only one letter is left after trimming.
test.each([
  [{ lines: [] }, "Добавьте хотя бы одну строку"],
  [{ lines: [{ ...work, hours: "1,5" }] }, "Часы — числом"],
  [{ lines: [{ ...work, hours: null }] }, "Больше нуля"],
  [{ lines: [{ ...work, rate: "1e999" }] }, "Сумма — числом"],
  [{ lines: [{ ...part, price: -1 }] }, "Не меньше нуля"],
  [{ lines: [{ ...part, name: " Р " }] }, "Что за запчасть"],
])("an estimate %j is refused", (estimate, message) => {
  expect(estimateSchema.safeParse(estimate).error?.issues[0]?.message).toBe(message);
});

// One hundred lines is the most an estimate may have. The other cases are refused for a blank
// unit, a VAT rate of 18 and a day that February lacks.
test.each([
  [{ lines: Array(100).fill(work) }, true],
  [{ lines: Array(101).fill(work) }, false],
  [{ lines: [{ ...part, unit: " " }] }, false],
  [{ lines: [work], vatRate: 18 }, false],
  [{ lines: [work], validUntil: "2026-02-30" }, false],
])("an estimate of %#", (estimate, valid) => {
  expect(estimateSchema.safeParse(estimate).success).toBe(valid);
});

const option = (name: string, rest: object = {}) => ({
  lines: [work],
  name,
  leadDays: 1,
  warrantyMonths: 0,
  ...rest,
});

// Two names that differ only in case and outer blanks count as the same. One option is too few,
// five are too many, and a single option with 366 days spoils the whole list.
test.each([
  [[option("Ремонт"), option("Замена")], true],
  [[option("Ремонт"), option(" ремонт ")], false],
  [[option("Ремонт")], false],
  [["А1", "А2", "А3", "А4", "А5"].map((name) => option(name)), false],
  [[option("Ремонт"), option("Замена", { leadDays: 366 })], false],
])("options %#", (options, valid) => {
  expect(estimateOptionsSchema.safeParse({ options }).success).toBe(valid);
});

test("a line has one note, and a revision says until when it holds", () => {
  // Used twice below, so both notes point at the same line.
  const note = { lineIndex: 0, note: "Дорого" };
  expect(estimateLineNotesSchema.safeParse([note, note]).error?.issues[0]?.message).toBe(
    "Оставьте одно замечание на строку",
  );
  // The end date must be stated even when there is none: leaving the key out is refused, while
  // null is accepted.
  const revision = { prices: [1], leadDays: 1, warrantyMonths: 0 };
  expect(estimateOptionRevisionSchema.safeParse(revision).success).toBe(false);
  expect(estimateOptionRevisionSchema.safeParse({ ...revision, validUntil: null }).success).toBe(true);
});
