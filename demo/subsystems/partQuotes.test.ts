/*
 * Checks the trade in parts from the side of buyers, sellers, engineers and customers. Two tests
 * read the screens and hold the answers against the schemas of the real records. The others walk
 * through an order step by step, and offered prepares two of them: a price request with two offers
 * on it. Users share one demo, so a step by the seller shows in what the buyer reads next, and
 * versions and revisions have to be read again after such steps.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import {
  customerPartApprovalSchema,
  engineerPartReceiptDtoSchema,
  marketMonthSummarySchema,
  marketPriceListStatusSchema,
  marketQuoteItemSchema,
  marketQuoteSchema,
  partsShopApplicationSchema,
  repairPurchaseSchema,
} from "@/model/parts/marketRecords";
import {
  articlePriceHintSchema,
  ownPriceHintSchema,
  priceHistoryEntrySchema,
  supplierContactDtoSchema,
} from "@/model/parts/priceRecords";
import {
  partQuoteDtoSchema,
  partQuoteItemSchema,
  purchaseCandidateSchema,
  supplierPromiseSchema,
} from "@/model/parts/quoteRecords";
import { addDaysIso } from "@/model/time/days";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();
const buyer = () => demo.signIn("dispatcher@service.example.com");
const seller = () => demo.signIn("dispatcher@solo.example.com");
/**
 * The day in UTC, as toISOString gives it, and not the local one.
 */
const today = new Date().toISOString().slice(0, 10);

test("every screen of buyers gets its records", async () => {
  const call = await buyer();
  // Fetches a path and passes the content through fits, so a record that does not match its schema
  // fails the test. The typed result can be used further.
  const read = async <S extends z.ZodType>(path: string, schema: S) =>
    fits(schema, (await call(path)).content);
  // The minimum matters: with an empty list the loop below would open no quote and the test would
  // prove nothing.
  const quotes = await read("/part-quotes?status=ALL", z.array(partQuoteItemSchema).min(5));
  for (const { id } of quotes) await read(`/part-quotes/${id}`, partQuoteDtoSchema);
  // The answers are records keyed by article, and the key must be the one that was asked for.
  const byArticle = <S extends z.ZodType>(schema: S) => z.record(z.literal("РВД16900"), schema);
  await read("/part-quotes/price-hints?brand=a&city=b&articles=РВД16900", byArticle(articlePriceHintSchema));
  await read(
    "/part-quotes/price-history?articles=РВД16900",
    byArticle(z.array(priceHistoryEntrySchema).min(2)),
  );
  await read(
    "/supplier-contacts/price-hints?articles=РВД16900",
    byArticle(z.array(ownPriceHintSchema).min(1)),
  );
  await read("/supplier-contacts", z.array(supplierContactDtoSchema).min(3));
  await read("/part-quotes/purchase-candidates", z.array(purchaseCandidateSchema).min(1));
  // The sample data holds a promise whose date has passed, and it must come first in the list.
  const [promise] = await read("/part-quotes/promises", z.array(supplierPromiseSchema));
  expect(promise).toMatchObject({ status: "OVERDUE", part: "Рукав высокого давления" });
});

test("every screen of sellers gets its records", async () => {
  const call = await seller();
  const read = async <S extends z.ZodType>(path: string, schema: S) =>
    fits(schema, (await call(path)).content);
  // Both the open requests and those the seller already takes part in are listed, and then opened
  // one by one.
  for (const scope of ["open", "mine"]) {
    const quotes = await read(`/parts-market?scope=${scope}`, z.array(marketQuoteItemSchema).min(2));
    for (const { id } of quotes) await read(`/parts-market/${id}`, marketQuoteSchema);
  }
  await read("/parts-shop", partsShopApplicationSchema);
  await read("/parts-market/price-list", marketPriceListStatusSchema);
  await read("/parts-market/summary", marketMonthSummarySchema);
  const fleet = await demo.signIn("dispatcher@fleet.example.com");
  // A company that is not a seller is refused the market altogether.
  expect((await fleet("/parts-market")).code).toBe("FORBIDDEN");
});

const put = (call: UserCalls, path: string, body: unknown) => call(path, { method: "PUT", body });

/** A price request for two parts of a repair, and the offers of a seller and of an own supplier. */
async function offered(more: object = {}) {
  // Signs in both sides and sends one request to the market and to the first of the buyer's own
  // contacts. Fields in more come last in the body, so a test can replace the defaults, such as
  // the kind of delivery.
  const [dispatcher, solo] = [await buyer(), await seller()];
  const request = (await dispatcher("/requests?search=Течёт+гидроцилиндр")).content.items[0];
  const [contact] = (await dispatcher("/supplier-contacts")).content;
  const lines = [
    { article: "РВД-16-900", name: "Рукав", quantity: 2 },
    { article: "НОВЫЙ-1", name: "Штуцер", quantity: 3 },
  ];
  const body = {
    requestId: request.id,
    brand: "Горан",
    city: "Тверь",
    contactIds: [contact.id],
    lines,
    ...more,
  };
  const { id, lines: asked, invites } = (await dispatcher("/part-quotes", { body })).content;
  // Prices both lines at 100, so 2 hoses and 3 fittings make 2 × 100 + 3 × 100 = 500, the total
  // that the first test expects.
  const prices = (analogArticle: string | null) => ({
    deliveryDays: 2,
    lines: asked.map((line: { id: string }) => ({ quoteLineId: line.id, price: 100, analogArticle })),
  });
  // The offer through the market proposes an analog, which the buyer will have to accept expressly
  // when he chooses it.
  await put(solo, `/parts-market/${id}/offer`, prices("РВД-17"));
  // The second offer comes through the invitation of the contact and is the one marked viaLink. It
  // has no analog.
  await solo(`/part-quotes/${id}/invites/${invites[0].id}/offer`, { body: prices(null) });
  const path = `/part-quotes/${id}`;
  // Reads the quote again at each call and checks its schema, so the tests compare the present
  // state and not an earlier copy.
  const quote = async () => fits(partQuoteDtoSchema, (await dispatcher(path)).content);
  return { dispatcher, solo, request, id, path, quote };
}

test("parts are asked for, ordered, shipped and received with a defect", async () => {
  const { dispatcher, solo, request, id, path, quote } = await offered();
  // The repair request tells on its own what its parts are waiting for, and the stage must follow
  // the quote.
  const wait = async () => (await dispatcher(`/requests/${request.id}`)).content.partsWait;
  expect(await wait()).toMatchObject({ stage: "QUOTING", quoteId: id });
  const { offers, lines } = await quote();
  expect(offers).toMatchObject([{ viaLink: false, total: 500 }, { viaLink: true }]);

  // The cast tells the compiler that a first offer exists, which the check above has shown.
  const [{ id: offerId, updatedAt }] = offers as [(typeof offers)[0]];
  // One of the two hoses is wanted by tomorrow. The buyer's request and the seller's proposal name
  // the same day and quantity.
  const faster = { on: addDaysIso(today, 1), lines: [{ quoteLineId: lines[0]!.id, quantity: 1 }] };
  const ask = { action: "REQUEST", offerUpdatedAt: updatedAt, ...faster };
  await put(dispatcher, `${path}/offers/${offerId}/expedite`, ask);
  // The seller must answer the revision that the buyer's request has just created, so it is read
  // after that request.
  const revision = (await quote()).offers[0]!.expedite!.revision;
  const answer = { action: "PROPOSE", revision, surcharge: 700, ...faster };
  expect((await put(solo, `/parts-market/${id}/offer/expedite`, answer)).status).toBe(200);
  // The first answer has moved the revision on, so the same body sent again is out of date and
  // can't add the surcharge twice.
  expect((await put(solo, `/parts-market/${id}/offer/expedite`, answer)).code).toBe("STALE_VERSION");
  // The proposal made a new revision, and the acceptance must name that one.
  const accepted = { action: "ACCEPT", revision: (await quote()).offers[0]!.expedite!.revision };
  await put(dispatcher, `${path}/offers/${offerId}/expedite`, accepted);
  // With what the supplier gets for coming earlier.
  expect((await quote()).offers[0]).toMatchObject({ total: 1200 });

  // The offer is fixed and the choice varies, so the calls below differ only in what the buyer
  // claims to have seen.
  const choose = (choice: object) => dispatcher(`${path}/choose`, { body: { offerId, ...choice } });
  expect((await choose({ offerUpdatedAt: "2020-01-01T00:00:00.000Z" })).code).toBe("STALE_VERSION");
  // Refused because the offer contains an analog and the buyer has not said that he accepts it.
  expect((await choose({})).code).toBe("VALIDATION_ERROR");
  // Naming the version of the offer accepts its analog. The version read before the talks about
  // the earlier day still holds.
  expect((await choose({ analogOfferVersion: updatedAt })).status).toBe(200);
  // The order is made by now, so the same choice can't be made again.
  expect((await choose({ analogOfferVersion: updatedAt })).code).toBe("INVALID_TRANSITION");
  await solo(`/parts-market/${id}/ship`, { body: { waybill: "7" } });
  expect(await wait()).toMatchObject({ stage: "SHIPPED", paid: false });

  const [warehouse] = (await dispatcher("/warehouses")).content.filter(
    ({ kind }: { kind: string }) => kind === "CENTRAL",
  );
  // The rest of the test counts on this order: first is the hose, 2 ordered, and second the
  // fitting, 3 ordered.
  const [first, second] = lines.map((line) => line.id);
  // One fitting is defective, and photoIndex 0 points to the first uploaded picture.
  const defect = {
    quoteLineId: second,
    kind: "DEFECT",
    quantity: 1,
    reason: "Сорвана резьба",
    photoIndex: 0,
  };
  const came = {
    warehouseId: warehouse.id,
    toRequest: true,
    receiptKey: "receipt-1",
    discrepancies: [defect],
  };
  // Builds a new form for each attempt, with the same receiptKey inside, which is what marks the
  // second as a retry.
  const form = () => {
    const body = new FormData();
    const lines = [
      { quoteLineId: first, quantity: 2 },
      { quoteLineId: second, quantity: 2 },
    ];
    body.append("receipt", JSON.stringify({ ...came, lines }));
    body.append("files", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
    return { body };
  };
  // A retry after a lost answer books nothing twice.
  for (const _ of [1, 2])
    expect((await dispatcher(`${path}/receipt-discrepancies`, form())).status).toBe(200);
  const { order } = await quote();
  // The total is still 500 + 700 = 1200, while the base is lower by 100, the price of one fitting.
  expect(order).toMatchObject({ total: 1200, base: 1100 });
  // Partial, as 2 of the 3 fittings have come. The hose asked for early is covered by the 2
  // received, so the expedited part is done.
  expect(order).toMatchObject({ status: "PARTIAL", expeditedReceipt: { lines: [{ status: "RECEIVED" }] } });
  expect(order!.lines.map(({ received }) => received)).toEqual([2, 2]);
  // What is reserved for the repair can't leave, and does not count as returned.
  const back = { warehouseId: warehouse.id, reason: "Брак", lines: [{ quoteLineId: second, quantity: 2 }] };
  expect((await dispatcher(`${path}/return`, { body: back })).code).toBe("VALIDATION_ERROR");
  expect((await quote()).order!.lines.map(({ returned }) => returned)).toEqual([0, 0]);
  const custody = (await dispatcher(`/requests/${request.id}/stock-custody`)).content;
  // Both lines were received with toRequest, so the whole of what came is reserved for the repair.
  expect(custody.rows).toMatchObject([{ reserved: 2 }, { name: "Штуцер", reserved: 2 }]);
  const purchases = (await dispatcher(`/requests/${request.id}/part-purchases`)).content;
  // What is still to come is 2 - 2 = 0 hoses and 3 - 2 = 1 fitting.
  expect(fits(z.array(repairPurchaseSchema), purchases)).toMatchObject([{ remaining: 0 }, { remaining: 1 }]);

  // Buyer and seller reach the same discrepancy by the same ending under their own roots, so the
  // path is built once.
  const discrepancy = `receipt-discrepancies/${order!.receiptDiscrepancies![0]!.id}`;
  await dispatcher(`${path}/${discrepancy}/resolution`, { body: { requested: "REPLACEMENT" } });
  const decision = { outcome: "REPLACEMENT", promiseOn: today };
  await solo(`/parts-market/${id}/${discrepancy}/resolution`, { method: "PATCH", body: decision });
  const step = (who: UserCalls, root: string, body: object) =>
    who(`${root}/${discrepancy}/promise`, { body });
  // The buyer can't confirm a replacement before the supplier has reported it. After the report
  // the same call closes the promise.
  expect((await step(dispatcher, path, { action: "CONFIRM" })).code).toBe("INVALID_TRANSITION");
  await step(solo, `/parts-market/${id}`, { action: "REPORT", note: "Отправили" });
  await step(dispatcher, path, { action: "CONFIRM" });
  expect((await quote()).order!.receiptDiscrepancies![0]!.resolution!.promiseStatus).toBe("CLOSED");

  const engineer = await demo.signIn("engineer@service.example.com");
  const receipts = `/requests/${request.id}/engineer-part-receipts`;
  const [receipt] = fits(z.array(engineerPartReceiptDtoSchema), (await engineer(receipts)).content);
  const proof = new FormData();
  // Sends back the receivedAt that the list has given, so the proof names the receipt the engineer
  // has seen.
  proof.append("receivedAt", receipt!.receivedAt);
  proof.append("file", new File(["jpeg"], "receipt.jpg", { type: "image/jpeg" }));
  // Once the proof is in, the same receipt can't be confirmed again.
  expect((await engineer(`${receipts}/${id}`, { body: proof })).content).toMatchObject([
    { canConfirm: false },
  ]);
});

test("parts go line by line to two suppliers, and straight into the request", async () => {
  const { dispatcher, request, path, quote } = await offered({
    deliveryKind: "SITE",
    deliveryAddress: "Карьер",
  });
  const { lines, offers } = await quote();
  const picks = lines.map(({ id: quoteLineId }, index) => {
    const { id: offerId, updatedAt: offerUpdatedAt } = offers[index]!;
    return { quoteLineId, offerId, offerUpdatedAt };
  });
  await dispatcher(`${path}/choose-lines`, { body: { lines: picks } });
  const { status, split } = await quote();
  const { orders } = split!;
  // The quote is split into two orders with one line each.
  expect([status, ...orders.map(({ lineIds }) => lineIds.length)]).toEqual(["CHOSEN", 1, 1]);
  const purchases = (await dispatcher(`/requests/${request.id}/part-purchases`)).content;
  expect(purchases).toMatchObject([{ status: "ORDERED" }, { status: "ORDERED" }]);
  const engineer = await demo.signIn("engineer@service.example.com");
  // An empty body names no lines. The order is addressed by its own id, not by that of the quote
  // it was split from.
  const receive = () => engineer(`/part-quotes/${orders[0]!.id}/receive-on-site`, { body: {} });
  // The elements are evaluated in turn, so the second call starts after the first has finished and
  // finds nothing left to receive.
  expect([(await receive()).status, (await receive()).status]).toEqual([200, 409]);
  const { parts } = (await engineer(`/requests/${request.id}`)).content;
  // Just the first of the two orders was received, so the request has one part, from the supplier
  // since no customer approved it.
  expect(parts).toMatchObject([{ source: "SUPPLIER" }]);
});

test("a customer approves what his contractor found", async () => {
  const fleet = await demo.signIn("dispatcher@fleet.example.com");
  const [request] = (await fleet("/requests?search=Не+держит+давление")).content.items;
  // Reads the first approval of the request anew, so it serves both before and after the
  // customer's decision.
  const read = async () =>
    fits(
      z.array(customerPartApprovalSchema),
      (await fleet(`/requests/${request.id}/part-approvals`)).content,
    )[0]!;
  const { id, offers } = await read();
  // The version of the offer goes along, so the approval is tied to the prices the customer has
  // seen.
  const approve = { offerId: offers[0]!.id, offerUpdatedAt: offers[0]!.updatedAt };
  expect((await fleet(`/customer-part-quotes/${id}/approve`, { body: approve })).status).toBe(204);
  // Payment comes after the approval, and the final reading must show both: the approval and the
  // name of who paid.
  expect((await fleet(`/customer-part-quotes/${id}/paid`, { method: "POST" })).status).toBe(204);
  expect(await read()).toMatchObject({
    approval: "APPROVED",
    order: { status: "ORDERED", paidBy: expect.any(String) },
  });
});
