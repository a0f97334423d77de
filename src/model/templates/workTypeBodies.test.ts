/*
 * Checks what the work type schemas accept, how they normalise it and which message each refusal
 * gives. The cases change one field of a minimal valid work type, so each expected list holds only
 * the fault of that change.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { workTypeSchema, workTypeUpdateSchema } from "./workTypeBodies";

const PART = "11111111-1111-4111-8111-111111111111";
/**
 * The hours are a text on purpose: the schema reads "1.5" as 1.5.
 */
const work = { name: "Замена фильтра", hours: "1.5" };

test("a work type is saved in its normal form", () => {
  // The checklist has 35 entries, above the limit of 30, but six are blank and are dropped before
  // the count, which leaves 29.
  const typed = {
    ...work,
    models: ["A", "B", "A"],
    checklist: [" Снять ", "", ...Array(5).fill(" "), ...Array(28).fill("Шаг")],
    parts: [{ partId: PART, unit: "", quantity: 1 }],
  };
  // The repeated model is gone, the blank unit has become the default one, and the absent article
  // and name are filled in.
  expect(outcome(workTypeSchema, typed)).toEqual({
    name: "Замена фильтра",
    hours: 1.5,
    models: ["A", "B"],
    checklist: ["Снять", ...Array(28).fill("Шаг")],
    parts: [{ partId: PART, article: null, name: "", unit: "шт", quantity: 1 }],
  });
});

/**
 * Has no partId, so many copies of it can break the limit on parts without also counting as
 * repeated catalog entries.
 */
const named = { name: "Болт", quantity: 1 };

// A comma is not read as a decimal sign here. Steps are refused from 301 characters and from 31
// entries, parts from 51.
test.each([
  [{ name: "З" }, ["name: Назовите работу"]],
  [{ hours: 0 }, ["hours: Больше нуля"]],
  [{ hours: 1001 }, ["hours: Не больше 1000 ч"]],
  [{ hours: "1,5" }, ["hours: Нормо-часы — числом"]],
  [{ hours: undefined }, ["hours: Нормо-часы — числом"]],
  [{ checklist: ["ш".repeat(301)] }, ["checklist.0: Шаг — не больше 300 символов"]],
  [{ checklist: Array(31).fill("Шаг") }, ["checklist: Не больше 30 шагов"]],
  [{ parts: [named, { quantity: 1 }] }, ["parts.1.name: Наименование или позиция справочника"]],
  [{ parts: Array(2).fill({ partId: PART, quantity: 1 }) }, ["parts: Позиция справочника повторяется"]],
  [{ parts: Array(51).fill(named) }, ["parts: Не больше 50 запчастей"]],
])("%j is refused", (change, issues) => {
  expect(outcome(workTypeSchema, { ...work, ...change })).toEqual(issues);
});

test("permits change alone or with the whole work type", () => {
  const requiredPermits = ["Работа на высоте"];
  expect(outcome(workTypeUpdateSchema, { requiredPermits })).toEqual({ requiredPermits });
  // Both branches of the union fail: the first takes no key but the permits, the second needs
  // hours.
  expect(workTypeUpdateSchema.safeParse({ requiredPermits, name: "Замена" }).success).toBe(false);
  // The extra keys rule out the permits-only branch, so the full schema parses the body.
  expect(outcome(workTypeUpdateSchema, { ...work, requiredPermits })).toMatchObject({ name: work.name });
});
