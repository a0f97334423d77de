/*
 * Checks the schema of a template copy kept on a request, and the comparison of two versions as
 * labelled texts. All cases vary one snapshot, which the first test proves valid.
 */
import { expect, test } from "vitest";
import {
  type RequestTemplateSnapshot,
  requestTemplateSnapshotSchema,
  templateVersionChanges,
} from "./templates";

/**
 * Zero hours are allowed here. One part has an article and the other has none, so both ways of
 * writing a part are covered.
 */
const template: RequestTemplateSnapshot = {
  id: "11111111-1111-4111-8111-111111111111",
  name: "Замена фильтра",
  hours: 0,
  checklist: ["Снять", "Поставить"],
  controlSteps: [
    { step: "Снять", kind: "PHOTO" },
    { step: "Поставить", kind: "BOTH", tolerance: { unit: "мм", min: 0.5, max: 1 } },
  ],
  version: 1,
  parts: [
    { partId: null, article: "F-1", name: "Фильтр", unit: "шт", quantity: 1 },
    { partId: null, article: null, name: "Масло", unit: "л", quantity: 2.5 },
  ],
};

test("a snapshot is closed and whole", () => {
  expect(requestTemplateSnapshotSchema.safeParse(template).success).toBe(true);
  // The object is strict, so an unknown key is refused and not dropped.
  expect(requestTemplateSnapshotSchema.safeParse({ ...template, latest: null }).success).toBe(false);
  // Versions start at 1.
  expect(requestTemplateSnapshotSchema.safeParse({ ...template, version: 0 }).success).toBe(false);
});

test("versions are compared text by text", () => {
  const { name, hours, checklist, controlSteps, parts } = template;
  // The left side has no id or version, and neither is compared. Permits are absent on both sides
  // and read as an empty list, so no row appears.
  expect(templateVersionChanges({ name, hours, checklist, controlSteps, parts }, template)).toEqual([]);
  // The name is equal and gives no row. Lists missing from the older content show as an empty text
  // before the change. Hours and quantities keep the decimal point, as in "1.5", while tolerance
  // bounds are written with a comma.
  expect(
    templateVersionChanges(
      { name, hours: 1.5, checklist: ["Снять"] },
      { ...template, requiredPermits: ["А", "Б"] },
    ),
  ).toEqual([
    { label: "Нормо-часы", before: "1.5", after: "0" },
    { label: "Допуски к выезду", before: "", after: "А · Б" },
    { label: "Чек-лист", before: "Снять", after: "Снять · Поставить" },
    {
      label: "Контроль и допуски",
      before: "",
      after: "Снять · Фото | Поставить · Замер и фото · от 0,5 до 1 мм",
    },
    { label: "Запчасти по шаблону", before: "", after: "F-1 · Фильтр · 1 шт | Масло · 2.5 л" },
  ]);
});
