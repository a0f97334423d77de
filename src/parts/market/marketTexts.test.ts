/*
 * Checks when an offer can be edited, what is said about the goods a buyer kept, when payment is
 * still due, and how a row of the seller's list reads. The fixtures hold only the fields these
 * functions use and are cast to the full types. Each case then overrides a few fields of a shared
 * base.
 */
import { expect, test } from "vitest";
import type { MarketQuoteItem } from "@/model/parts/marketRecords";
import type { PartOrder } from "@/model/parts/quoteRecords";
import { marketRow } from "./marketListRules";
import { isOfferEditable, keptLines, needsPayment } from "./marketTexts";

// While the request is OPEN, only a REJECTED offer among these locks the form; having no offer at
// all leaves it open.
test.each([
  ["OPEN", undefined, true],
  ["OPEN", "ACTIVE", true],
  ["OPEN", "WITHDRAWN", true],
  ["OPEN", "REJECTED", false],
  ["CHOSEN", "ACCEPTED", false],
] as const)("an offer to a request that is %s, itself %s", (status, offer, isEditable) => {
  // An undefined offer has to stay undefined here, since the first row stands for a seller who has
  // not answered.
  const myOffer = offer && ({ status: offer } as never);
  expect(isOfferEditable({ status, myOffer })).toBe(isEditable);
});

const line = {
  quoteLineId: "a",
  article: "",
  name: "Рукав",
  unit: "шт",
  ordered: 4,
  received: 0,
  returned: 0,
};
/**
 * The base equals the total, so the line about the actual sum stays away unless a case changes one
 * of them.
 */
const order = { status: "PARTIAL", total: 100, base: 100, lines: [line] } as unknown as PartOrder;

test("what the buyer has kept", () => {
  // Reduces the lines to their texts: false entries are dropped, and plain strings and objects
  // with a text come out alike.
  const texts = (more: Partial<PartOrder>) =>
    keptLines({ ...order, ...more }).flatMap((shown) =>
      shown ? (typeof shown === "string" ? shown : shown.text) : [],
    );
  // In a PARTIAL order even a part with nothing received is listed, which tells the seller what is
  // still awaited.
  expect(texts({})).toEqual(["Рукав: получено 0 из 4 шт"]);
  // The base of 0 differs from the total of 100, but nothing has come yet, so there is no actual
  // sum to report.
  expect(texts({ status: "SHIPPED", base: 0 })).toEqual([]);
  // The base of 50.4 is shown as 50. The line still says 4 received, with the 2 returned named
  // beside it and not subtracted.
  expect(texts({ status: "RECEIVED", base: 50.4, lines: [{ ...line, received: 4, returned: 2 }] })).toEqual([
    "По факту 50 ₽ — полученное без возвращённого",
    "Рукав: получено 4 из 4 шт, возвращено 2",
  ]);
  // A payment record settles the matter by being there, even as an empty object.
  expect([
    needsPayment(order),
    needsPayment({ ...order, status: "CANCELLED" }),
    needsPayment({ ...order, payment: {} }),
  ]).toEqual([true, false, false]);
});

test("a row of the seller's list", () => {
  const quote = {
    number: "ЗЦ-1",
    brand: "Горан",
    createdAt: "2027-02-01T10:00:00Z",
    city: "Клин",
    lines: [{}],
    addressed: false,
    toAll: true,
    priceMatches: 0,
  } as unknown as MarketQuoteItem;
  // With no offer the row warns, and the 0 price list matches leave no trace in the facts.
  expect(marketRow(quote)).toMatchObject({
    state: "не отвечали",
    tone: "warn",
    facts: "ЗЦ-1 · 01.02.2027 · Клин · 1 поз. · не ваша марка",
  });
  // Has both an offer and an order, to show that the order's status wins over ACCEPTED.
  const sold = {
    ...quote,
    myOffer: { status: "ACCEPTED", total: 99.5 },
    order: { status: "SHIPPED" },
  } as const;
  expect(marketRow(sold)).toMatchObject({
    state: "Отгружено",
    tone: "safe",
    facts: expect.stringMatching(/100 ₽$/),
  });
});
