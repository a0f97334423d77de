/*
 * Checks how the texts of the seller's offer form are filled and how they become the offer that is
 * sent. One shared set of texts, blank except for a price of 100,5 on the first line and two days
 * of delivery, is spread into the cases and overlaid with what a case changes. The expectations
 * run from an earlier offer back to a body, through refused texts and the total, to what the own
 * price list fills in.
 */
import { describe, expect, test } from "vitest";
import type { MarketQuote } from "@/model/parts/marketRecords";
import { partOfferSchema } from "@/model/parts/sellerBodies";
import { lineField, offerBody, offerTexts, offerTotalText, suggestedTexts } from "./offerForm";

const [A, B] = ["01900000-0000-7000-8000-000000000001", "01900000-0000-7000-8000-000000000002"] as const;
const lines = [
  { id: A, article: "А-1", name: "Рукав", quantity: 2, unit: "шт" },
  { id: B, article: "Б-1", name: "Насос", quantity: 1, unit: "шт" },
];
/**
 * Without an own offer the texts still hold an empty string for the five fields of both lines.
 */
const blank = offerTexts({ lines, myOffer: null });
const price = lineField("price", A);
/**
 * Only line A has a price, so the bodies and totals below also show what happens to a line left
 * without one.
 */
const typed = { ...blank, [price]: "100,5", deliveryDays: "2" };

test("an own offer fills the form, which sends the same again", () => {
  const offered = {
    validUntil: "2027-02-01",
    deliveryDays: 3,
    deliveryCostMode: null,
    deliveryPrice: 900.5,
    comment: "До обеда",
    lines: [
      { quoteLineId: A, price: 12.5, analogArticle: "А-2", analogCompatibility: "МГ-35", origin: null },
    ],
  };
  // Line B is missing from the offer, and the origin of A is null beside an analog article. The
  // form fills the gaps: B gets empty texts, and A gets ANALOG.
  const texts = offerTexts({ lines, myOffer: offered as unknown as MarketQuote["myOffer"] });
  expect(texts).toMatchObject({
    [price]: "12,5",
    [lineField("origin", A)]: "ANALOG",
    deliveryPrice: "900,5",
  });
  const body = offerBody(texts, lines);
  // The round trip changes two things: the guessed origin is now sent, and B goes along with a
  // null price. A null deliveryCostMode comes back as null and still keeps the 900.5, because no
  // mode counts as a separate price.
  expect(body).toMatchObject({
    ...offered,
    lines: [{ ...offered.lines[0], origin: "ANALOG" }, { price: null }],
  });
  expect(partOfferSchema.safeParse(body).success).toBe(true);
});

describe("what is sent", () => {
  // In these cases undefined means that nothing may be sent. Zero days pass, while a blank text,
  // 2,5 days or 30 February stop the whole offer. With INCLUDED the text "9 00" is dropped, not
  // sent as 900.
  test.each<[string, object, object | undefined]>([
    ["no day and no price of delivery", {}, { deliveryDays: 2, validUntil: null, deliveryPrice: null }],
    ["no delivery time", { deliveryDays: " " }, undefined],
    ["delivery on the same day", { deliveryDays: "0" }, { deliveryDays: 0 }],
    ["half a day", { deliveryDays: "2,5" }, undefined],
    ["a price in groups", { [price]: "12 500" }, { lines: [{ price: 12500 }, {}] }],
    ["no price", { [price]: "договорная" }, undefined],
    ["a day that does not exist", { validUntil: "2027-02-30" }, undefined],
    ["delivery on top", { deliveryCostMode: "SEPARATE", deliveryPrice: "900" }, { deliveryPrice: 900 }],
    [
      "delivery in the price",
      { deliveryCostMode: "INCLUDED", deliveryPrice: "9 00" },
      { deliveryPrice: null },
    ],
    [
      "no analog of an original",
      { [lineField("origin", A)]: "ORIGINAL", [lineField("analog", A)]: "А-2" },
      { lines: [{ analogArticle: null }, {}] },
    ],
  ])("%s", (_, more, sent) => {
    const body = offerBody({ ...typed, ...more }, lines);
    if (sent) expect(body).toMatchObject(sent);
    else expect(body).toBeUndefined();
  });
});

test("the sum has the delivery while it has a price of its own", () => {
  const total = (more: object) => offerTotalText({ ...typed, deliveryPrice: "99", ...more }, lines);
  // 2 × 100,5 is 201, and the delivery of 99 makes 300. The unpriced line B adds nothing but is
  // counted in "1 из 2".
  expect(total({})).toBe("Итого 300 ₽ с НДС · с ценой 1 из 2");
  expect(total({ deliveryCostMode: "BUYER" })).toBe("Итого 201 ₽ с НДС · с ценой 1 из 2");
});

test("the own price list leaves other prices alone", () => {
  const listed = { quoteLineId: B, price: 7.5, analogArticle: null, stockQty: null, deliveryDays: 4 };
  // The suggestion is spread last, so it wins where it has a key: the days go from 2 to 4. It has
  // no key for the price of A, which therefore stays at 100,5.
  const filled = { ...typed, ...suggestedTexts({ lines: [listed], deliveryDays: 4 }) };
  expect(filled).toMatchObject({ [price]: "100,5", [lineField("price", B)]: "7,5", deliveryDays: "4" });
});

test.each<[string, object, string | undefined]>([
  ["from stock", { stockQty: 2 }, "0"],
  ["on the same day", { deliveryDays: 0 }, "0"],
  ["at a time that the list lacks", {}, undefined],
])("delivery %s by the own price list", (_, known, days) => {
  const listed = { quoteLineId: A, price: 7, analogArticle: null, stockQty: null, deliveryDays: null };
  // The suggestion's own deliveryDays is 0 in the three cases, so it is the line that decides:
  // stock or a known zero gives "0", and a line that knows neither leaves the field out.
  const suggestion = { lines: [{ ...listed, ...known }], deliveryDays: 0 };
  expect(suggestedTexts(suggestion).deliveryDays).toBe(days);
});
