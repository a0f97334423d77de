/*
 * Checks the supplier report on small price requests built from shared defaults. `offer` and
 * `quote` make a complete record, and each case overrides just what it is about. The tables run
 * `partsSuppliers` for the figures of one supplier and `supplierQuoteState` for the wording, while
 * two separate tests cover invitations and the limits on list lengths.
 */
import { expect, test } from "vitest";
import {
  partsSuppliers,
  type QuoteActivity,
  type SupplierQuoteRef,
  supplierQuoteState,
} from "./supplierReport";

const DAY = 86_400_000;
const START = Date.parse("2026-06-01T12:00:00Z");
const on = (days: number) => new Date(START + days * DAY);

type Offer = QuoteActivity["offers"][number];
/**
 * Made a quarter of a day after the request, which is where the median of 6 hours in the first
 * case comes from. The id is derived from the supplier, so an order can point at `offer-А`.
 */
const offer = (supplierId: string, price: number | null, more: Partial<Offer> = {}): Offer => ({
  id: `offer-${supplierId}`,
  supplierId,
  supplier: supplierId,
  own: false,
  withdrawn: false,
  createdAt: on(0.25),
  deliveryDays: 3,
  deliveryPrice: null,
  lines: [{ quoteLineId: "line", price }],
  ...more,
});
/**
 * Ordered on day 1 with 3 days of delivery and received on day 4, exactly when due. The total is 2
 * pieces at 5000.
 */
const order = { offerId: "offer-А", cancelled: false, total: 10_000, createdAt: on(1), receivedAt: on(4) };
const quote = (more: Partial<QuoteActivity>): QuoteActivity => ({
  id: "q",
  number: "ЗЦ-1",
  createdAt: on(0),
  lines: [{ id: "line", quantity: 2 }],
  invites: [],
  offers: [offer("А", 5000), offer("Б", 6000), offer("В", 7000)],
  order,
  ...more,
});

// The default offers come to 10 000, 12 000 and 14 000. Their mean is 12 000, so an order of 10
// 000 saves 2000; with two offers the mean is 11 000 and the saving 1000.
test.each<[string, Partial<QuoteActivity>, object]>([
  [
    "the cheapest of three, in time to the minute",
    {},
    { offers: 1, medianHours: 6, chosen: 1, total: 10_000, avgDeliveryDays: 3, late: 0, saved: 2000 },
  ],
  ["one other to compare with", { offers: [offer("А", 5000), offer("Б", 6000)] }, { saved: 1000 }],
  ["not every line priced", { offers: [offer("А", null), offer("Б", 6000), offer("В", 7000)] }, { saved: 0 }],
  ["dearer than the others", { order: { ...order, total: 20_000 } }, { total: 20_000, saved: 0 }],
  [
    "withdrawn, and chosen all the same",
    { offers: [offer("А", 5000, { withdrawn: true }), offer("Б", 6000)] },
    { offers: 0, chosen: 1, chosenPercent: null, medianHours: null, avgDeliveryDays: 3, saved: 0 },
  ],
  ["a cancelled order", { order: { ...order, cancelled: true } }, { offers: 1, chosen: 0, total: 0 }],
  ["an order of no known offer", { order: { ...order, offerId: "x" } }, { chosen: 0, avgDeliveryDays: null }],
  ["not received yet, and due", { order: { ...order, receivedAt: null } }, { late: 1 }],
])("%s", (_what, more, row) => {
  // Day 5 is past the due day 4, which makes the order not yet received late. `toMatchObject`
  // compares the listed fields alone, so a case may name just those it changes.
  expect(partsSuppliers([quote(more)], on(5)).find(({ id }) => id === "А")).toMatchObject(row);
});

test("own suppliers are measured by their invitations", () => {
  const invites = [{ contactId: "А", name: "Свой" }];
  // Supplier А is invited twice and answers once, hence 50 percent. Both rows have a zero total
  // and one offer, so the name decides and "Б" comes before "Свой".
  const quotes = [
    quote({ invites, offers: [offer("А", 1), offer("Б", 1)], order: null }),
    quote({ invites, offers: [], order: null }),
  ];
  expect(partsSuppliers(quotes)).toMatchObject([
    { id: "Б", own: false, invited: null, offersPercent: null },
    { id: "А", name: "Свой", own: true, invited: 2, offers: 1, offersPercent: 50 },
  ]);
});

test("the newest price requests and the largest suppliers are kept", () => {
  // The requests are passed oldest first, so the expected ids 24 down to 5 prove both the sorting
  // and the cut to 20.
  const many = Array.from({ length: 25 }, (_, day) =>
    quote({ id: `${day}`, createdAt: on(day), order: null }),
  );
  const [first] = partsSuppliers(many);
  expect(first?.quotes.map(({ id }) => Number(id))).toEqual(Array.from({ length: 20 }, (_, i) => 24 - i));
  const offers = Array.from({ length: 101 }, (_, index) => offer(`${index}`, 1));
  expect(partsSuppliers([quote({ offers })])).toHaveLength(100);
});

test.each<[Partial<SupplierQuoteRef>, string]>([
  [{ invited: true, offered: true, chosen: true, total: 1500, late: true }, "выбрали, 1 500 ₽, позже срока"],
  [{ chosen: true, saved: 2000 }, "выбрали, экономия 2 000 ₽"],
  [{ invited: true, offered: true }, "ответил"],
  [{ invited: true }, "по ссылке, не ответил"],
  [{}, "—"],
])("%j reads %s", (change, text) => {
  const nothing = { invited: false, offered: false, chosen: false, total: null, late: false, saved: 0 };
  const ref = { id: "q", number: "ЗЦ-1", createdAt: on(0).toISOString(), ...nothing, ...change };
  // Non-breaking spaces in the formatted amounts are replaced so that the expected texts can be
  // written with plain ones.
  expect(supplierQuoteState(ref).replaceAll("\u00A0", " ")).toBe(text);
});
