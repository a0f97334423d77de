/*
 * Runs site bodies through the create and update schemas and compares the whole outcome: the
 * parsed values when a body is taken, a list of "field: message" lines when it is refused.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { createSiteSchema, updateSiteSchema } from "./siteBodies";

test.each<[object, unknown]>([
  [
    { address: "", passContact: " ", passLeadDays: "3" },
    { name: "Карьер", address: "", passContact: null, passLeadDays: 3 },
  ],
  [{ name: " " }, ["name: Укажите наименование объекта"]],
  [{ passLeadDays: "три" }, ["passLeadDays: Введите число дней"]],
  [{ passLeadDays: null }, ["passLeadDays: Введите число дней"]],
  [{ passLeadDays: 2.5 }, ["passLeadDays: Целое число дней"]],
  [{ passLeadDays: -1 }, ["passLeadDays: Не меньше нуля"]],
  [{ passLeadDays: 31 }, ["passLeadDays: Не больше 30 дней"]],
])("a new site with %j", (fields, expected) => {
  // The strict comparison also fails on a key that is present but undefined, so fields left out
  // must stay out.
  expect(outcome(createSiteSchema, { name: " Карьер ", ...fields })).toStrictEqual(expected);
});

test("a site's permits change alone", () => {
  expect(outcome(updateSiteSchema, { requiredPermits: [" Высота "] })).toStrictEqual({
    requiredPermits: ["Высота"],
  });
});
