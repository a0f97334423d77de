/*
 * Checks which of several price requests partsWaitFrom reports, with 2027-05-14 as today.
 */
import { expect, test } from "vitest";
import { partsWaitFrom, type WaitedQuote } from "./partsWaitFrom";

const order: NonNullable<WaitedQuote["order"]> = {
  status: "ORDERED",
  expectedDeliveryOn: null,
  pickupAddress: null,
  viaKalvor: false,
  offer: { deliveryDays: 4, invite: { name: "Гидро" } },
};
/**
 * The number doubles as the day of creation, so it must be a single digit, and a higher one means
 * a newer request. Passing `made`, even as an empty object, gives the quote an order and a choice
 * date.
 */
const quote = (number: string, status: WaitedQuote["status"], made?: Partial<typeof order>): WaitedQuote => ({
  id: number,
  number,
  status,
  createdAt: `2027-05-0${number}T10:00:00Z`,
  chosenAt: made ? "2027-05-10T10:00:00Z" : null,
  deliveryKind: "WAREHOUSE",
  receiverId: null,
  pickupBy: null,
  order: made ? { ...order, ...made } : null,
});

const shipped = quote("1", "CHOSEN", {
  status: "SHIPPED",
  shipMethod: "COURIER",
  expectedDeliveryOn: "2027-05-11",
});

// The default order was chosen on 05-10 with a term of 4 days, so it is due on 05-14, today, and
// not yet overdue. The shipped one was due on 05-11 and is. A received order, or one without a
// choice date, is no longer waited for.
test.each([
  // The last delivery counts, however far the others are.
  [
    [shipped, quote("2", "CHOSEN", {})],
    { stage: "ORDERED", quoteNumber: "2", expectedBy: "2027-05-14", overdue: false, supplier: "Гидро" },
  ],
  [
    [shipped, quote("2", "OPEN")],
    { stage: "SHIPPED", shipped: "Курьер поставщика", overdue: true, paid: false },
  ],
  [[quote("1", "CHOSEN", { viaKalvor: true })], { paid: null, overdue: false }],
  [[quote("1", "OPEN"), quote("3", "OPEN"), quote("2", "OPEN")], { stage: "QUOTING", quoteNumber: "3" }],
  [[quote("1", "CANCELLED"), quote("2", "CHOSEN", { status: "RECEIVED" })], null],
  [[{ ...shipped, chosenAt: null }], null],
])("a request waits %#", (quotes, wait) => {
  const found = partsWaitFrom(quotes, "2027-05-14");
  if (wait) expect(found).toMatchObject(wait);
  else expect(found).toBeNull();
});
