/*
 * Runs typed brands, equipment tags and cities through the normalizers and compares the spelling
 * that comes out. Listed names take the list's own form; unlisted ones are only cleaned and
 * capitalized.
 */
import { expect, test } from "vitest";
import { BRANDS } from "../equipment/brands";
import { EQUIPMENT_KINDS } from "../equipment/equipmentKinds";
import { hasBrand, normalizeBrand, normalizeCity, normalizeTag, normalizeTags } from "./tags";

// A legal form goes only when a blank, comma or quote sets it apart, so "Оао-Строй" and
// "ООО.Ромашка" stay whole. Where stripping leaves nothing, as with "«»", the typed text is kept.
test.each([
  ["«Катерпиллар»", "Caterpillar"],
  ["CAT", "Caterpillar"],
  ["чтз-уралтрак", "ЧТЗ"],
  ["Liu-Gong", "LiuGong"],
  ["хёндэ", "Hyundai"],
  ["Komatsu Ltd.", "Komatsu"],
  ["Hitachi, LLC", "Hitachi"],
  ["ооо «Ромашка»", "Ромашка"],
  ["«Ромашка», АО", "Ромашка"],
  ["ООО. «ТД  Ромашка»", "ТД Ромашка"],
  ["Оао-Строй", "Оао-Строй"],
  ["ООО", "ООО"],
  ["ООО.Ромашка", "ООО.Ромашка"],
  ["«»", "«»"],
  ["  ", ""],
  ["гидромаш", "Гидромаш"],
])("brand %j", (typed, brand) => {
  expect(normalizeBrand(typed)).toBe(brand);
});

test("brands are the same under any of their names", () => {
  expect(hasBrand(["Volvo", "ООО «Коматсу»"], "KOMATSU")).toBe(true);
  expect(hasBrand(["Volvo"], "Komatsu")).toBe(false);
});

// Brand aliases are indexed only for the `BRANDS` array itself, so "cat" means Caterpillar there
// and is merely capitalized elsewhere.
test.each([
  ["экскаватор", EQUIPMENT_KINDS, "Экскаватор"],
  ["сочлененный  САМОСВАЛ", EQUIPMENT_KINDS, "Сочленённый самосвал"],
  ["cat", EQUIPMENT_KINDS, "Cat"],
  ["cat", BRANDS, "Caterpillar"],
])("tag %j", (typed, list, tag) => {
  expect(normalizeTag(typed, list)).toBe(tag);
});

test("tags are kept once, in order", () => {
  // "комацу" and "KOMATSU" both resolve to the first entry's key; the blank gives an empty tag,
  // which is dropped.
  expect(normalizeTags(["Komatsu", " ", "комацу", "ООО «Ромашка»", "KOMATSU"], BRANDS)).toEqual([
    "Komatsu",
    "Ромашка",
  ]);
  expect(normalizeTags(["мини экскаватор", "Кран-балка", "кран балка"], EQUIPMENT_KINDS)).toEqual([
    "Мини-экскаватор",
    "Кран-балка",
  ]);
});

test.each([
  ["г. омск", "Омск"],
  [" Г.Тверь", "Тверь"],
  ["г тверь", "Тверь"],
  ["город  Нижний   Новгород", "Нижний Новгород"],
  ["Городец", "Городец"],
  ["гор. Тверь", "Гор. Тверь"],
  ["г.", ""],
])("city %j", (typed, city) => {
  expect(normalizeCity(typed)).toBe(city);
});
