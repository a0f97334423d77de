/*
 * Checks the arithmetic and wording around supplier offers: totals, comparison with rival offers,
 * changed terms, analogs, the question before a choice, and an order split between suppliers. The
 * cases share two quote lines and one offer builder, and each test overrides just the fields it is
 * about, so changing a shared price, quantity or total moves the expected numbers in several
 * tests.
 */
import { expect, test } from "vitest";
import type { PartOffer } from "@/model/parts/quoteRecords";
import {
  choiceQuestion,
  offerComparison,
  offerComparisonText,
  offeredReplacements,
  offerTotal,
  partOfferTermChanges,
} from "./offerRules";
import { partQuoteSplitReview } from "./splitRules";

const lines = [
  { id: "a", article: "ФМ-1", name: "Фильтр", quantity: 3, unit: "шт" },
  { id: "b", article: "РВД-2", name: "Рукав", quantity: 1, unit: "шт", workRequest: { number: "Р-7" } },
];

/**
 * The defaults agree with each other: 3 × 100 + 1 × 500 gives the total of 800, and `priced: 2`
 * matches the two quote lines, which makes the offer a full one. `total` and `priced` are not
 * recalculated when a test overrides `lines`.
 */
const offer = (change: Partial<PartOffer>): PartOffer => ({
  id: "1",
  status: "ACTIVE",
  supplier: { name: "Гидро" },
  viaLink: false,
  lines: [
    { quoteLineId: "a", price: 100 },
    { quoteLineId: "b", price: 500, analogArticle: "РВД-3", analogCompatibility: "до 2019" },
  ],
  total: 800,
  priced: 2,
  deliveryDays: 3,
  deliveryPrice: null,
  expired: false,
  updatedAt: "1",
  ...change,
});

test("the sum of an offer", () => {
  // A line without a price adds nothing and is not counted, so just the delivery of 500 remains.
  expect(offerTotal([{ quoteLineId: "a", price: null }], lines, 500)).toEqual({ total: 500, priced: 0 });
  // In floating point 0.1 × 3 is 0.30000000000000004, so this holds only because the sum is
  // rounded.
  expect(offerTotal([{ quoteLineId: "a", price: 0.1 }], lines, null)).toEqual({ total: 0.3, priced: 1 });
});

// The averages are 11 000 and 9 500, hence 1000 cheaper and 500 dearer. The null cases are, in
// turn: an expired rival leaves one full offer, the accepted offer prices one line of two, and no
// offer is accepted.
test.each([
  [
    [offer({ status: "ACCEPTED", total: 10_000 }), offer({ total: 12_000 })],
    "Дешевле средней цены на 1000 (из 2 полных предложений) · выбрано самое дешёвое",
  ],
  [
    [offer({ status: "ACCEPTED", total: 10_000 }), offer({ total: 9_000, supplier: { name: "Дизель" } })],
    "Дороже средней цены на 500 (из 2 полных предложений) · самое дешёвое полное — Дизель, 9000",
  ],
  [[offer({ status: "ACCEPTED" }), offer({ expired: true })], null],
  [[offer({ status: "ACCEPTED", priced: 1 }), offer({}), offer({})], null],
  [[offer({ status: "WITHDRAWN" }), offer({}), offer({})], null],
])("the order against the other offers %#", (offers, text) => {
  // The accepted offer stands first in the rows that have one, so its total serves as the order's.
  // `String` keeps amounts free of number formatting.
  const comparison = offerComparison({ lines, offers, order: { total: offers[0]!.total } });
  expect(comparison && offerComparisonText(comparison, String)).toBe(text);
});

test("what a supplier changed", () => {
  const previousTerms = {
    validUntil: null,
    deliveryDays: 5,
    deliveryPrice: null,
    total: 1500,
    lines: [{ quoteLineId: "a", price: 1200, analogArticle: null }],
  };
  // Part `a` loses its price, while `b` was absent from the earlier terms; an absent line and a
  // null price both read as out of stock. The earlier null delivery price counts as 0.
  const now = [
    { quoteLineId: "a", price: null },
    { quoteLineId: "b", price: 500, analogArticle: "РВД-3" },
  ];
  expect(partOfferTermChanges(offer({ previousTerms, lines: now, deliveryPrice: 300 }), lines)).toEqual([
    "Сумма 1\u00A0500 → 800 ₽",
    "Поставка 5 → 3 дн.",
    "Доставка 0 → 300 ₽",
    "ФМ-1 · 1\u00A0200 ₽ → нет в наличии",
    "РВД-2 · нет в наличии → 500 ₽, РВД-3",
  ]);
  // Taking `deliveryPrice` out leaves it undefined, which skips the comparison although 300 was
  // charged before. A null here would be reported as 300 → 0.
  const { deliveryPrice: _, ...unknown } = offer({
    previousTerms: { ...previousTerms, total: 800, deliveryDays: 3, deliveryPrice: 300, lines: [] },
    lines: [],
  });
  expect(partOfferTermChanges(unknown, lines)).toEqual([]);
});

test("replacements to agree to are those with a price", () => {
  expect(offeredReplacements(offer({}), lines)).toEqual(["Р-7 · РВД-2 → РВД-3 · до 2019"]);
  // The analog is for part `b`, which is not among these quote lines, so it is skipped.
  expect(offeredReplacements(offer({}), lines.slice(0, 1))).toEqual([]);
  const unpriced = [{ quoteLineId: "b", price: null, analogArticle: "РВД-3" }];
  expect(offeredReplacements(offer({ lines: unpriced }), lines)).toEqual([]);
});

/**
 * The default offer's line for `b`; used alone, it also leaves `a` out.
 */
const replacing = offer({}).lines[1]!;
// A null price and an absent line both count as left out. When there are analogs too, the missing
// parts join the replacement question as its last line, so the buyer is asked once.
test.each<[string, PartOffer["lines"], object | false]>([
  [
    "all as asked for",
    [
      { quoteLineId: "a", price: 1 },
      { quoteLineId: "b", price: 2 },
    ],
    false,
  ],
  [
    "a part left out",
    [
      { quoteLineId: "a", price: null },
      { quoteLineId: "b", price: 2 },
    ],
    { title: "Выбрать не всё?", text: "Нет в предложении: Фильтр. Их нужно заказать отдельно" },
  ],
  [
    "an analog, and a part left out",
    [replacing],
    {
      title: "Согласовать замену запчастей",
      text: "Р-7 · РВД-2 → РВД-3 · до 2019\nНет в предложении: Фильтр. Их нужно заказать отдельно",
    },
  ],
])("an offer is taken with the question it needs: %s", (_, offered, question) => {
  const asked = choiceQuestion({ lines: offered }, lines);
  if (question) expect(asked).toMatchObject(question);
  else expect(asked).toBe(false);
});

// 300 + 500 + one delivery of 50 makes 850. In the second review the choice for `b` carries update
// mark "1" while offer 2 has "2": the review is no longer current, and the total keeps just 300 +
// 50. In the last, `a` is already in an order, so choosing it again adds no line and `b` is still
// missing.
test("an order line by line", () => {
  const offers = [offer({ deliveryPrice: 50 }), offer({ id: "2", deliveryPrice: 70, updatedAt: "2" })];
  const quote = { lines, offers, split: null };
  // The mark defaults to the offer's id because the two are equal in both offers above; passing
  // another mark makes the choice stale.
  const from = (offerId: string, offerUpdatedAt = offerId) => ({ offerId, offerUpdatedAt });
  // One offer's delivery counts once.
  expect(partQuoteSplitReview(quote, { a: from("1"), b: from("1") })).toMatchObject({
    lines: [{ quoteLineId: "a" }, { quoteLineId: "b", acceptAnalog: true }],
    current: true,
    orders: 1,
    total: 850,
  });
  expect(partQuoteSplitReview(quote, { a: from("1"), b: from("2", "1") })).toMatchObject({
    lines: [{}, {}],
    current: false,
    orders: 1,
    total: 350,
  });
  const order = { id: "3", number: "3", supplier: "Гидро", status: "ORDERED" as const, lineIds: ["a"] };
  const rest = partQuoteSplitReview({ ...quote, split: { orders: [order] } }, { a: from("1") });
  expect(rest).toMatchObject({ missing: [{ id: "b" }], lines: [], orders: 0, total: 0 });
});
