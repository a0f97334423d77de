/*
 * Checks how articles are turned into comparable keys and how market prices, own suppliers' prices
 * and the change since the last purchase are worded.
 */
import { expect, test } from "vitest";
import { normalizeArticle, priceHintsArticles } from "./articles";
import { ownPriceHintText, priceHintText, priceVsLast } from "./priceTexts";

// Case, spaces and punctuation must not matter, including the non-breaking hyphen and space of the
// second row. An article of nothing but such signs becomes empty.
test.each([
  [" 1r-0750 ", "1R0750"],
  ["AB\u201112.3\u00A04", "AB1234"],
  [" .–- ", ""],
])("the article %j", (article, key) => {
  expect(normalizeArticle(article)).toBe(key);
});

test("each article is asked for once, and not too many", () => {
  const lines = ["1R-0750", " ", "1r 0750", "ФМ-1"].map((article) => ({ article }));
  expect(priceHintsArticles(lines)).toBe("1R0750,ФМ1");
  // Sixty different articles, so only the limit of 50 can shorten the list, not the removal of
  // duplicates.
  const many = Array.from({ length: 60 }, (_, index) => ({ article: String(index) }));
  expect(priceHintsArticles(many).split(",")).toHaveLength(50);
});

test.each([
  [{ suppliers: 1, inStock: 0, minDeliveryDays: 0 }, "у 1 поставщика · со склада"],
  [{ suppliers: 3, inStock: 2, minDeliveryDays: 5 }, "у 3 поставщиков · в наличии у 2 · срок от 5 дн."],
])("the market's price %j", (hint, text) => {
  expect(priceHintText({ minPrice: 10, ...hint })).toBe(`В прайсах: от 10\u00A0₽ · ${text}`);
});

test.each([
  [{}, ""],
  [{ stockQty: 0, deliveryDays: 0 }, " · нет в наличии · со склада"],
  [{ stockQty: 2.5, deliveryDays: 3 }, " · есть 2,5 · 3 дн."],
])("an own supplier's price %j", (hint, text) => {
  expect(ownPriceHintText({ contactId: "1", name: "Гидро", price: 12.5, ...hint })).toBe(
    `Гидро: 12,5 ₽${text}`,
  );
});

// Halves round upwards: 1005 is +0.5 % and becomes +1, but 995 is −0.5 %, which rounds to zero and
// gives no text.
test.each([
  [1040, "+4 % к покупке 05.03"],
  [960, "−4 % к покупке 05.03"],
  [1005, "+1 % к покупке 05.03"],
  [995, undefined],
  [1004.99, undefined],
])("%d after 1000", (price, text) => {
  const history = [{ price: 1000, orderedAt: "2027-03-05" }];
  expect(priceVsLast(price, history, () => "05.03")?.text).toBe(text);
});
