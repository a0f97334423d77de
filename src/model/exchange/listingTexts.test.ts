/*
 * Pins the Russian labels and the open check of listings to one fixed moment. NOW stands in for
 * the clock and is passed to the functions that need it, while `at` builds an instant a given
 * number of minutes from it, negative for the past. The expected clock time 18:00 for 15:00 UTC
 * also depends on the default zone of the date formatter.
 */
import { expect, test } from "vitest";
import type { ListingSummary } from "./exchangeDeals";
import {
  cityFromAddress,
  exchangeCustomerNextStep,
  exchangeWaitingLabel,
  isListingOpen,
  offersLeftLabel,
} from "./listingTexts";

const NOW = Date.parse("2024-03-05T10:00:00Z");
const at = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString();

// Parts of a unit are dropped: 59.9 minutes show as 59, and 53 h 59 min as 2 days 5 hours.
test.each([
  [-5, "срок вышел"],
  [0.9, "срок вышел"],
  [59.9, "ещё 59 мин"],
  [60, "ещё 1 ч"],
  [24 * 60, "ещё 1 дн"],
  [53 * 60 + 59, "ещё 2 дн 5 ч"],
])("%s minutes left for offers", (minutes, text) => {
  expect(offersLeftLabel(at(minutes), NOW)).toBe(text);
});

test.each([
  [5, "0 мин"],
  [-59, "59 мин"],
  [-120, "2 ч 0 мин"],
])("published %s minutes from now", (minutes, waited) => {
  const waiting = { publishedAt: at(minutes), offersUntil: "2024-03-05T15:00:00Z" };
  expect(exchangeWaitingLabel(waiting, NOW)).toBe(`На бирже ${waited} · отклики до 05.03.2024, 18:00`);
});

test("the customer's next step", () => {
  const listing = { status: "OPEN", open: true, offersCount: 2 } as ListingSummary;
  const priority = { until: at(60), service: { id: "", name: "Сервис" } };
  expect(exchangeCustomerNextStep(listing)).toMatch("Ждёт вашего выбора");
  // Loaded offers outweigh offersCount: the count is 2, yet the one withdrawn offer leaves nothing
  // to choose from.
  expect(exchangeCustomerNextStep(listing, [{ status: "WITHDRAWN" }])).toMatch("Ждём отклики исполнителей");
  expect(exchangeCustomerNextStep({ ...listing, priority }, [])).toMatch("Ждём отклик приоритетного");
  expect(exchangeCustomerNextStep({ ...listing, open: false }, [])).toMatch("Откликов нет");
  expect(exchangeCustomerNextStep({ ...listing, status: "AWARDED" })).toBeNull();
});

test("a listing is open until its offers end", () => {
  expect(isListingOpen({ status: "OPEN", offersUntil: at(1) }, NOW)).toBe(true);
  // The end itself is already closed.
  expect(isListingOpen({ status: "OPEN", offersUntil: at(0) }, NOW)).toBe(false);
});

// Гороховец and Городец begin like the prefixes but lack the dot or space after them, so they are
// not cut.
test.each([
  ["Омская обл., г. Омск, ул. Мира, 1", "Омск"],
  ["Пермь, ул. Ленина, 5", "Пермь"],
  [" , Гороховец, ГОРОД  Тверь", "Тверь"],
  ["Городец", "Городец"],
  [null, ""],
])("city of %j", (address, city) => {
  expect(cityFromAddress(address)).toBe(city);
});
