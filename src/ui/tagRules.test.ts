/*
 * Checks adding, announcing and offering tags against one small dictionary, whose order the
 * expected offers rely on.
 */
import { expect, test } from "vitest";
import { offeredTags, ownTag, withTag } from "./tagRules";

const DICTIONARY = [
  "Экскаватор",
  "Каток",
  "Автокран",
  "Кран-балка",
  "Кран",
  "Кран башенный",
  "Бурокран",
  "Трубокран",
];

test.each([
  // typed, tags before, tags after or null when nothing is added
  ["каток", ["Кран"], ["Кран", "Каток"]],
  ["  мой   станок ", [], ["Мой станок"]],
  ["КРАН", ["Кран"], null],
  ["мой станок", ["Мой Станок"], null],
  ["  ", [], null],
  ["Каток", ["а", "б", "в"], null],
])("adding %j to %j", (typed, before, after) => {
  // With a limit of 3, the last row is refused for being full, though its tag is new.
  expect(withTag(before, typed, DICTIONARY, 3)).toEqual(after);
});

test("a value of one's own is announced, one of the dictionary isn't", () => {
  expect(["мой станок", "кран_балка", "экскаватор", " "].map((typed) => ownTag(typed, DICTIONARY))).toEqual([
    "Мой станок",
    "",
    "",
    "",
  ]);
});

test("the first six matching entries that aren't tags yet are offered", () => {
  expect(offeredTags(" КРАН ", DICTIONARY, [])).toEqual(DICTIONARY.slice(2));
  // All eight entries contain the letter; without the one that is a tag already seven are left,
  // and the limit of six drops the last.
  expect(offeredTags("к", DICTIONARY, ["Каток"])).toEqual(["Экскаватор", ...DICTIONARY.slice(2, 7)]);
  expect(offeredTags(" ", DICTIONARY, [])).toEqual([]);
});
