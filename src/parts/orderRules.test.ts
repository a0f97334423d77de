/*
 * Pins the edges of the order rules: commission tiers, the amount it is charged on, shortages, due
 * moments and the direct payment text. Most inputs sit right at a limit or late in a UTC day,
 * where a changed comparison or time zone would show.
 */
import { expect, test } from "vitest";
import {
  commissionFor,
  orderBase,
  originalPartDeliveryDate,
  partOrderOverdue,
  shortageLines,
} from "./orderRules";
import { directPaymentText } from "./orderTexts";

// Upper limits belong to the lower tier: 50 000 still pays 7 %, and one kopeck more pays 5 %. The
// net is 3500 − 750 = 2750.
test.each([
  [50_000, { rate: 7, commission: 3500, bonus: 750, net: 2750 }],
  [50_000.01, { rate: 5 }],
  [300_000, { rate: 5 }],
  [300_000.01, { rate: 3 }],
])("the commission on %d", (amount, commission) => {
  expect(commissionFor(amount)).toMatchObject(commission);
});

// Until receipt the whole total counts. After a partial one it is 2 × 300 + 100 delivery = 700,
// and when everything is returned the delivery is not charged either.
test("the commission is charged on what the buyer keeps", () => {
  const order = { total: 1000, deliveryPrice: 100, lines: [{ price: 300, received: 2, returned: 0 }] };
  expect(orderBase({ ...order, status: "SHIPPED" })).toBe(1000);
  expect(orderBase({ ...order, status: "PARTIAL" })).toBe(700);
  const returned = [{ price: 300, received: 2, returned: 2 }];
  expect(orderBase({ ...order, status: "RECEIVED", lines: returned })).toBe(0);
});

test("what an order closed short still lacks", () => {
  // 2.5 − 2.49 is not exactly 0.01 in floating point, so the expected quantity needs rounding. The
  // line received in full is dropped.
  const lines = [
    { ordered: 2.5, received: 2.49 },
    { ordered: 1, received: 1 },
  ];
  expect(shortageLines({ closedShort: true, lines })).toEqual([{ ...lines[0], quantity: 0.01 }]);
  expect(shortageLines({ closedShort: false, lines })).toEqual([]);
});

test("an order is due to the moment", () => {
  const orderedAt = "2027-01-01T20:00:00Z";
  // Exactly two days later is still on time; one second more is overdue.
  expect(partOrderOverdue(orderedAt, 2, "2027-01-03T20:00:00Z")).toBe(false);
  expect(partOrderOverdue(orderedAt, 2, "2027-01-03T20:00:01Z")).toBe(true);
  expect(originalPartDeliveryDate(orderedAt, 2)).toBe("2027-01-03");
});

test.each([
  [{}, "Не оплачено"],
  [{ paidAt: "2027-03-31T23:00:00Z" }, "Оплачено 31.03, поставщик ещё не подтвердил"],
  [
    { paidAt: "2027-03-31", paidBy: "Ким А." },
    "Оплачено 31.03 — отметил Ким А., поставщик ещё не подтвердил",
  ],
  [{ paidAt: "2027-03-31", paymentConfirmedAt: "2027-04-02" }, "Оплата получена поставщиком 02.04"],
])("a direct payment %j", (order, text) => {
  expect(directPaymentText(order)).toBe(text);
  // With the second argument true there is no text, whatever the payment state.
  expect(directPaymentText(order, true)).toBeNull();
});
