/*
 * Covers the path from spreadsheet cells to items, and from items to hints and suggestions.
 */
import { expect, test } from "vitest";
import { aggregatePriceHints, priceSuggestionFrom } from "./priceListHints";
import { parsePriceListRow, parseStockRow } from "./priceListRows";

/**
 * The smallest valid row; each case overrides some of its cells.
 */
const row = { article: "ФМ-1", name: "Фильтр", price: "10" };
const PRICE = "Цена с НДС: число больше нуля, до 100 000 000";
const TERM = "Срок, дн.: целое число от 0 до 365";

// An array as the result lists the expected errors, an object the expected fields. "1 234,567 ₽"
// is rounded to 1234.57, and one kopeck above the upper price is refused. An article of just a
// dash normalizes to nothing and so counts as missing.
test.each([
  [{ price: "12 500,50 руб." }, { price: 12_500.5 }],
  [{ price: "1 234,567 ₽" }, { price: 1234.57 }],
  [{ price: "100000000" }, { price: 100_000_000 }],
  [{ price: "100000000,01" }, [PRICE]],
  [{ price: "0" }, [PRICE]],
  [{ price: "1,234,5" }, [PRICE]],
  [
    { deliveryDays: "0", stockQty: "" },
    { deliveryDays: null, stockQty: null, unit: "шт", brand: null },
  ],
  [{ deliveryDays: "7,5" }, [TERM]],
  [{ deliveryDays: "366", stockQty: "-1" }, ["В наличии: число не меньше нуля", TERM]],
  [
    { article: " - ", name: "", price: "" },
    ["Артикул: укажите артикул", "Наименование: укажите наименование", "Цена с НДС: укажите цену"],
  ],
])("a row of a price list with %j", (change, result) => {
  const { item, errors } = parsePriceListRow({ ...row, ...change });
  // Errors are compared together with a null item, so a faulty row cannot pass with a half-filled
  // one.
  if (Array.isArray(result)) expect({ item, errors }).toEqual({ item: null, errors: result });
  else expect(item).toMatchObject(result);
});

test("stock without a term leaves the term as it is", () => {
  const stock = { article: "ФМ-1", stockQty: "0" };
  // toEqual ignores properties that are undefined, so this shows that no term is set, while the
  // empty cell below must give null.
  expect(parseStockRow(stock).item).toEqual({ article: "ФМ-1", articleKey: "ФМ1", stockQty: 0 });
  expect(parseStockRow({ ...stock, deliveryDays: "" }).item?.deliveryDays).toBeNull();
  expect(parseStockRow({ article: "ФМ-1" }).errors).toEqual(["В наличии: укажите количество, 0 — нет"]);
});

test("what the platform makes of price lists", () => {
  const listed = (
    articleKey: string,
    price: number,
    deliveryDays: number | null,
    stockQty: number | null,
  ) => ({
    articleKey,
    price,
    deliveryDays,
    stockQty,
    supplierId: "1",
  });
  // Seller 1 lists A1 twice and seller 2 once, so there are two suppliers. Just the third row has
  // stock, and the null term of the second makes the shortest one 0 days.
  const rows = [
    listed("A1", 20, 3, null),
    listed("A1", 10, null, null),
    { ...listed("A1", 30, 7, 2), supplierId: "2" },
  ];
  expect(aggregatePriceHints(rows)).toEqual({
    A1: { minPrice: 10, suppliers: 2, inStock: 1, minDeliveryDays: 0 },
  });
  // The articles are in lower case with dashes and still match the keys. "c-3" is in no list, so
  // it drops out, and the term is the longer of 0 and 7.
  const lines = ["a-1", "b-2", "c-3"].map((article, index) => ({ id: String(index), article }));
  const items = [listed("A1", 10, null, 1), listed("B2", 20, 7, null)];
  expect(priceSuggestionFrom(lines, items)).toMatchObject({
    lines: [{ price: 10 }, { price: 20 }],
    deliveryDays: 7,
  });
  // With "c-3" alone nothing matches, which gives null and not an empty suggestion.
  expect(priceSuggestionFrom(lines.slice(2), items)).toBeNull();
});
