/*
 * Checks the texts that a buyer's list row shows for one price request. The fixture asks for two
 * lines and has three offers, and each test overrides only the offers or the order, so the rest of
 * the row stays comparable.
 */
import { expect, test } from "vitest";
import type { PartQuoteItem } from "@/model/parts/quoteRecords";
import { quoteTexts } from "./quoteListRules";

const quote = {
  number: "ЗЦ-1",
  brand: "Горан",
  model: null,
  city: "Клин",
  status: "OPEN",
  createdAt: "2027-02-01T10:00:00Z",
  lines: [{}, {}],
  offers: [
    { priced: 1, status: "ACTIVE", total: 10 },
    { priced: 2, status: "WITHDRAWN", total: 12_500.6 },
    { priced: 2, status: "REJECTED", total: 100 },
  ],
  order: null,
} as unknown as PartQuoteItem;

// Two lines are asked, so the offer of 10 with one priced line is out, and so is the rejected 100.
// The withdrawn 12500.6 is left and rounds to 12 501.
test("the cheapest whole offer counts, unless it was rejected", () => {
  expect(quoteTexts(quote).facts).toBe("01.02.2027 · Клин · 2 поз. · предложений 3 · от 12\u00A0501 ₽");
  // With only the partly priced offer left there is no price to show, so the facts end at the
  // offer count.
  expect(quoteTexts({ ...quote, offers: quote.offers.slice(0, 1) }).facts).toMatch(/предложений 1$/);
});

// A cancelled order gives the state back to the request's own OPEN label, yet the tone stays safe
// because it asks only whether an order exists.
test.each([
  [null, "Ждёт предложений", "warn"],
  [{ status: "SHIPPED", closedShort: false }, "Отгружено", "safe"],
  [{ status: "RECEIVED", closedShort: true }, "Недопоставка", "safe"],
  [{ status: "CANCELLED", closedShort: false }, "Ждёт предложений", "safe"],
] as const)("order %j", (order, state, tone) =>
  expect(quoteTexts({ ...quote, order })).toMatchObject({ title: "ЗЦ-1 · Горан", state, tone }),
);
