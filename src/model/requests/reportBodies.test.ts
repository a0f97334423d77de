/*
 * Checks what a completion becomes after parsing: trimmed texts, numbers read from text, defaults
 * filled in, and one message for each wrong field.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { completeSchema } from "./reportBodies";

/**
 * Valid on its own, so a row below fails only through the fields it adds.
 */
const COMPLETION = { engineerReport: " Заменён насос, проверено ", engineerHours: "7.5" };
const STORED = {
  engineerReport: "Заменён насос, проверено",
  engineerHours: 7.5,
  parts: [],
  failedUnit: null,
  failureCause: null,
};

// An object is the expected parsed body, an array the expected messages. The report of 19 letters
// has 21 characters with its blanks, which shows that trimming comes before the length check.
test.each<[object, unknown]>([
  [{}, STORED],
  [
    { failedUnit: " ", failureCause: null, equipmentHoursAtWork: null },
    { ...STORED, equipmentHoursAtWork: null },
  ],
  [
    { parts: [{ name: " Насос ", quantity: "2", unitPrice: null }] },
    { ...STORED, parts: [{ name: "Насос", quantity: 2, unit: "шт", unitPrice: null }] },
  ],
  [
    { engineerReport: ` ${"я".repeat(19)} `, engineerHours: 0, failedUnit: "я".repeat(201) },
    [
      "engineerReport: Опишите выполненные работы, не менее 20 символов",
      "engineerHours: Укажите затраченное время",
      "failedUnit: Не больше 200 знаков",
    ],
  ],
  [
    {
      engineerHours: 24.5,
      parts: [
        { name: "Насос", quantity: 1 },
        { name: " ", quantity: 0, unitPrice: -1 },
      ],
    },
    [
      "engineerHours: Не более 24 часов на один выезд",
      "parts.1.name: Укажите наименование",
      "parts.1.quantity: Количество должно быть больше нуля",
      "parts.1.unitPrice: Цена не может быть отрицательной",
    ],
  ],
])("a completion with %j", (fields, expected) => {
  // Strict equality also tells a missing key from an undefined one.
  expect(outcome(completeSchema, { ...COMPLETION, ...fields })).toStrictEqual(expected);
});

// A decimal comma is not read as a number, 51 parts exceed the limit by one, and the basis lacks
// its third field.
test.each([
  { engineerHours: "7,5" },
  { engineerHours: null },
  { equipmentHoursAtWork: 1200.5 },
  { parts: Array(51).fill({ name: "Насос", quantity: 1 }) },
  { reportBasis: { engineerReport: null, engineerHours: null } },
])("a completion with %j is refused", (fields) => {
  expect(completeSchema.safeParse({ ...COMPLETION, ...fields }).success).toBe(false);
});
