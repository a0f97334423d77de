/*
 * Pins how typed brands, models and kinds of machine are matched with the catalog. The lookups
 * compare keys without case, blanks or separators, and the suggestions put names that begin with
 * the typed key before those that merely hold it. The expected lists come from the real catalog
 * and follow its order, so adding, removing or moving an entry can change them.
 */
import { describe, expect, it } from "vitest";
import {
  CATALOG_KINDS,
  canonicalBrand,
  canonicalModel,
  catalogKindOf,
  findCatalogBrand,
  suggestBrands,
  suggestKinds,
  suggestModels,
} from "./catalogSearch";
import { EQUIPMENT_CATALOG } from "./equipmentCatalog";

describe("the catalog", () => {
  it("is whole: a lost comma joins two models", () => {
    const kinds = EQUIPMENT_CATALOG.flatMap((entry) => Object.values(entry.kinds));
    // These are exact totals, so a deliberate change to the catalog has to update them too.
    // CATALOG_KINDS goes through a Set, so 21 counts distinct kinds, while 1080 counts each listed
    // model.
    expect([EQUIPMENT_CATALOG.length, CATALOG_KINDS.length, kinds.flat().length]).toEqual([61, 21, 1080]);
    expect(kinds.flat().filter((model) => !model || model.length > 30)).toEqual([]);
  });

  it.each([
    ["volvo ce", "Volvo"],
    ["Volvo-CE", "Volvo"],
    ["Вольво", "Volvo"],
    ["ТМ 10", "ДСТ-Урал"],
    ["tm10", "ДСТ-Урал"],
    ["  john   deere ", "John Deere"],
    ["-", undefined],
    ["Неизвестный", undefined],
  ])("finds the brand of «%s»", (typed, brand) => {
    // Keys aren't transliterated: «ТМ 10» and «tm10» become different keys, and the catalog has to
    // know both.
    expect(findCatalogBrand(typed)?.brand).toBe(brand);
  });

  it("leaves a brand that it doesn't know as typed, without extra blanks", () => {
    expect(canonicalBrand("  Завод   Мотор ")).toBe("Завод Мотор");
  });
});

describe("suggestions", () => {
  it.each([
    ["Cat", ["Caterpillar", "Bobcat"]],
    ["кат", ["Caterpillar"]],
    ["ур", ["ЧТЗ", "Урал", "Уралмаш", "ДСТ-Урал"]],
    ["-", ["Caterpillar", "Komatsu", "Hitachi", "Volvo", "JCB", "Liebherr"]],
  ])("brands for «%s»", (typed, brands) => {
    // «ЧТЗ» can precede «Урал» because aliases count as well as the brand's own name. «ДСТ-Урал»
    // has the key «дстурал», which only holds «ур», so it comes last. A lone «-» leaves an empty
    // key, which gives the first six brands.
    expect(suggestBrands(typed, 6)).toEqual(brands);
  });

  it.each([
    ["JCB", "", ["JS160", "JS200", "JS200LC", "JS205", "JS205LC", "JS220"]],
    ["Caterpillar", "320", ["320 GC", "320", "320 GX", "320D2", "320D2 L", "320D2 GC"]],
    ["Caterpillar", "D6", ["D6", "D6 XE", "D6T", "D6R", "D6N", "MD6250"]],
    ["Komatsu", "pc200", ["PC200-7", "PC200-8", "PC200-8M0", "PC200-10", "PC2000-8", "PC2000-11"]],
    ["МТЗ", "82", ["Беларус 82.1"]],
    ["Неизвестный", "", []],
  ])("models of %s for «%s»", (brand, typed, names) => {
    // An exact match gets no precedence: «320 GC» stays before «320», as in the catalog. MD6250
    // comes after D6N because it holds «d6» but doesn't begin with it.
    expect(suggestModels(brand, typed, 6)).toEqual(names);
  });

  it.each([
    [
      "экск",
      [
        "Экскаватор",
        "Экскаватор-погрузчик",
        "Мини-экскаватор",
        "Колёсный экскаватор",
        "Карьерный экскаватор",
      ],
    ],
    [
      "ка",
      [
        "Карьерный самосвал",
        "Каток",
        "Карьерный экскаватор",
        "Экскаватор",
        "Мини-экскаватор",
        "Экскаватор-погрузчик",
      ],
    ],
  ])("kinds for «%s»", (typed, kinds) => {
    expect(suggestKinds(typed, 6)).toEqual(kinds);
  });
});

it.each([
  ["Cat", "320 gc", "Экскаватор", "320 GC"],
  ["Caterpillar", "730", "Сочленённый самосвал", "730"],
  ["Алтайлесмаш", "ТЛ-3АЛМ", "Буровая установка", "ТЛ3-АЛМ"],
  ["cat", "999  Z", null, "999 Z"],
  ["cat", "-", null, "-"],
])("%s %s: kind and written form", (brand, model, kind, name) => {
  // «ТЛ-3АЛМ» and «ТЛ3-АЛМ» share the key «тл3алм», so the catalog's form wins. An unknown model
  // has no kind and is only tidied.
  expect([catalogKindOf(brand, model), canonicalModel(brand, model)]).toEqual([kind, name]);
});
