/*
 * Checks the part and work searches, with their limits and order, and when usual hours differ
 * enough from the norm to be shown.
 */
import { expect, test } from "vitest";
import { searchParts, searchWorks, usualHours } from "./searchRules";

const part = (name: string, article = "") => ({ name, article });
const work = (name: string, models: string[] = [], isActive = true) => ({ name, models, isActive });

test.each([
  ["а", []],
  [" а ", []],
  ["ФИЛ", ["Фильтр", "Масло"]],
])("parts for %j", (query, names) => {
  // One letter "а" occurs in several of these, so the empty results show that the length is
  // checked, and after trimming. "ФИЛ" finds one part by name and one by article.
  const parts = [part("Фильтр"), part("Насос", "а-1"), part("Масло", "1-фил-2")];
  expect(searchParts(parts, query).map(({ name }) => name)).toEqual(names);
});

test("lists are cut", () => {
  expect(searchParts(Array(25).fill(part("Фильтр")), "фильтр")).toHaveLength(20);
  expect(searchWorks(Array(40).fill(work("ТО")), "", "Komatsu")).toHaveLength(30);
});

test("works of another model and retired ones are not offered, those of this model stand first", () => {
  const works = [
    work("Замена масла"),
    work("Замена рукава", ["PC300"]),
    work("Замена насоса", ["D6R"]),
    work("Замена фильтра", [], false),
    work("Замена ковша", ["pc300"]),
  ];
  const names = searchWorks(works, " замена", "Komatsu PC300-8").map(({ name }) => name);
  expect(names).toEqual(["Замена рукава", "Замена ковша", "Замена масла"]);
});

// The limit is a tenth of an hour either way: 2.05 is 5 hundredths off and hidden, while 2.1 and
// 1.9 are 10 off and shown.
test.each([
  [2.05, null],
  [2.1, 2.1],
  [1.9, 1.9],
  [null, null],
])("usual hours %s of a norm of 2", (factHours, shown) => {
  expect(usualHours({ hours: 2, factHours })).toBe(shown);
});
