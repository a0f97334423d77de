/*
 * Checks that contacts in free text are replaced by placeholders, and that the author is warned
 * which of two texts holds one.
 */
import { expect, test } from "vitest";
import {
  HIDDEN_CONTACT as C,
  contactsInTextWarning,
  hideContacts,
  HIDDEN_PHONE as P,
} from "./hiddenContacts";

test.each([
  ["Пишите на иван.петров@почта.рф сразу", `Пишите на ${C} сразу`],
  ["https://www.t.me/ivan, или VK.com/ivan)", `${C}, или ${C})`],
  ["@ivan и @ivo, a_@ivan", `${C} и @ivo, a_@ivan`],
  ["+7 (900) 000-00-01, 8 900 000 00 01.", `${P}, ${P}.`],
  ["+ 7—900—000—00—01 / (912) 345 67 89", `${P} / ${P}`],
  ["городской 900-00-01", `городской ${P}`],
  ["инв. 12345678 от 05.03.2024, 1-900-00-01", "инв. 12345678 от 05.03.2024, 1-900-00-01"],
  ["заказ 189000000001 и +89000000001", "заказ 189000000001 и +89000000001"],
])("%s", (text, hidden) => {
  expect(hideContacts(text)).toBe(hidden);
});

test("the warning names the places", () => {
  const warning = (places: string) =>
    `В ${places} есть телефон, почта или мессенджер — на бирже они будут скрыты. Контакт на объекте укажите в карточке объекта: он откроется выбранному исполнителю.`;
  // The first argument is the title and the second the description; null means neither holds a
  // contact.
  expect(contactsInTextWarning("Насос", "Течёт")).toBeNull();
  expect(contactsInTextWarning("Звоните 8 900 000 00 01", "")).toBe(warning("заголовке"));
  expect(contactsInTextWarning("Звоните 8 900 000 00 01", "@ivanov")).toBe(warning("заголовке и описании"));
});
