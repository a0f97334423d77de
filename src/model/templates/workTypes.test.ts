/*
 * Checks the helpers that offer templates for a machine, write the text of a request from one, and
 * divide its parts by whether the catalog has them. Each test uses small literals with only the
 * fields that the helpers read.
 */
import { expect, test } from "vitest";
import { missingPartsText, splitTemplateParts, templateRequestText, templatesForMachine } from "./workTypes";

test("templates for a machine: made for its model first, then by name", () => {
  // "pc300" fits "Komatsu PC300-8" because case is ignored. The inactive entry and the one for ZX
  // drop out, and the two without models fit every machine.
  const workTypes = [
    { name: "Ямочный осмотр", models: [], isActive: true },
    { name: "Ёмкость масла", models: [], isActive: true },
    { name: "Мойка", models: [], isActive: false },
    { name: "Фильтр", models: ["PC200", "pc300"], isActive: true },
    { name: "Гусеница", models: ["ZX"], isActive: true },
  ];
  const offered = templatesForMachine(workTypes, "Komatsu PC300-8");
  // By name alone "Фильтр" would stand between the other two; its model match puts it first.
  expect(offered.map(({ name }) => name)).toEqual(["Фильтр", "Ёмкость масла", "Ямочный осмотр"]);
});

test("the text of a request made from a template", () => {
  const template = { name: "Замена фильтра", hours: 1.5, checklist: [] };
  // An empty checklist adds no second line, and the hours get a decimal comma.
  expect(templateRequestText(template).description).toBe("Замена фильтра. Норматив — 1,5 н·ч.");
  expect(templateRequestText({ ...template, checklist: ["Снять", "Поставить"] })).toEqual({
    title: "Замена фильтра",
    description: "Замена фильтра. Норматив — 1,5 н·ч.\nЧек-лист: Снять; Поставить.",
  });
});

test("parts without a catalog entry are told apart", () => {
  const filter = { partId: null, name: "Фильтр", article: "F-1", quantity: 2 };
  const oil = { partId: null, name: "Масло", article: null, quantity: 5 };
  // The same oil goes in twice, and only its partId decides the side. The catalog side keeps just
  // the id and quantity; the missing side keeps whole parts, whose names are needed for the text.
  const { catalog, missing } = splitTemplateParts([filter, { ...oil, partId: "oil" }, oil]);
  expect(catalog).toEqual([{ partId: "oil", quantity: 5 }]);
  expect(missingPartsText(missing)).toBe("Фильтр (F-1), Масло");
});
