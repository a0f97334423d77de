/*
 * Checks the Russian noun forms, shortened names, no-break blanks and joined parts that screens
 * put into their texts.
 */
import { expect, test } from "vitest";
import { dots, plural, shortName, unbroken } from "./texts";

// The teens are tested before the last digit: 111 leaves 11 and takes "дней", though it ends in 1.
// Fractions compare as they are, so 2.5 falls between 2 and 4.
test.each([
  ["день", [1, 21, 101, -1]],
  ["дня", [2, 4, 22, 2.5, 1003]],
  ["дней", [0, 5, 11, 12, 14, 111, 1.5, -13]],
])("plural: %s", (form, numbers) => {
  expect(numbers.map((n) => plural(n, "день", "дня", "дней"))).toEqual(numbers.map(() => form));
});

test.each([
  ["Соколов Иван Петрович", "Соколов И. П."],
  ["  Соколов  иван ", "Соколов И."],
  ["Соколов", "Соколов"],
  ["  ", "—"],
  [null, "—"],
])("short name of %j", (name, short) => {
  expect(shortName(name)).toBe(short);
});

// An underscore marks a blank that must become no-break; plain blanks must stay, so joining too
// much fails as well.
test.each([
  "не открыл_· 1_ч_29_мин",
  "Просрочена на 5_часов",
  "Занят: 7_/_8_ч",
  "Выезд 01.03.2027,_10:00",
  "Позвонить_· +7_900_555-01-17",
  "Акт №_5, всего 1200_₽",
  "ТО-500 погрузчика_— завтра",
  "В календарь_· 3 на неделе",
])("what stays on one line in %j", (text) => {
  expect(unbroken(text.replaceAll("_", " "))).toBe(text.replaceAll("_", "\u00A0"));
});

test("dots leaves out what is not there", () => {
  expect(dots("a", false, 0, "", null, undefined, "b")).toBe("a · b");
});
