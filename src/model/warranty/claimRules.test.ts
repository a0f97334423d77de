/*
 * Pins down what a claim shows its reader: number, worth, unit and the text of an information
 * request.
 */
import { expect, test } from "vitest";
import { claimInfoRequestText, claimNumber, compensationAmount, compensationUnit } from "./claimRules";

test("a claim's number ends in a Russian letter", () => {
  // The escape tells the Cyrillic letter from the Latin P that looks the same.
  expect(claimNumber(17)).toBe("17-\u0420");
});

// 1.5 × 1000.01 is 1500.015, which rounds up to the kopeck; without a rate the stored amount
// counts.
test.each([
  [{ kind: "LABOR", hours: 1.5, rate: 1000.01, amount: null }, 1500.02],
  [{ kind: "LABOR", hours: 2, rate: null, amount: 700 }, 700],
  [{ kind: "MONEY", hours: 2, rate: 10, amount: 300 }, 300],
] as const)("%j is worth %s", (compensation, amount) => {
  expect(compensationAmount(compensation)).toBe(amount);
});

test("a part counts in its own unit once it is in stock", () => {
  expect(compensationUnit({ kind: "PART" })).toBe("шт");
  expect(compensationUnit({ kind: "PART", received: { part: { unit: "л" } } })).toBe("л");
});

// An item ticked twice is named once.
test.each([
  [["SERIAL", "SERIAL", "PLATE_PHOTO"], "", "Запрошены данные: VIN или заводской номер, Фото шильдика."],
  [["FAILURE"], "Что было?", "Запрошены данные: Описание отказа.\n\nЧто было?"],
  [[], "Что было?", "Что было?"],
] as const)("a request for %j", (items, text, expected) => {
  expect(claimInfoRequestText(items, text)).toBe(expected);
});
