/*
 * Follows two compensations of one claim, money and a part, as seen from both companies. The steps
 * share one demo and build on each other: the factory's report and the service's receipt must both
 * exist before they can be matched, and the part must be received before the stock shows it.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("what the maker owes is booked once, and matched with his report", async () => {
  const service = await demo.signIn("admin@service.example.com");
  const factory = await demo.signIn("dispatcher@factory.example.com");
  const [claim] = (await service("/manufacturer-claims?status=FULFILMENT")).content;
  const path = (item: { id: string }, step: string) => `/${claim.id}/compensations/${item.id}/${step}`;
  const [money, part] = claim.compensations;

  await factory(`/incoming-claims${path(money, "reconciliation")}`, {
    body: { quantity: 28_500, reference: "ПП-131" },
  });
  const receipt = {
    action: "RECEIVE",
    quantity: 28_500,
    expectedReceived: 20_000,
    receivedOn: "2026-10-06",
  };
  const own = `/manufacturer-claims${path(money, "fulfilment")}`;
  const { content: paid } = await service(own, { body: receipt });
  // The same body still expects 20,000 received, while the first call has made it 20,000 + 28,500
  // = 48,500, so the repeat is refused and not added again.
  expect((await service(own, { body: receipt })).code).toBe("STALE_VERSION");
  const [{ fulfilment, shipments }] = paid.compensations;
  expect(fulfilment).toMatchObject({ received: 48_500, remaining: 0, complete: true });
  // New shipments and receipts go to the end of their lists, so index 1 relies on one of each
  // having been there before.
  const { content: matched } = await service(`/manufacturer-claims${path(money, "reconciliation")}`, {
    body: { action: "CONFIRM", shipmentId: shipments[1].id, receiptId: fulfilment.records[1].id },
  });
  expect(matched.compensations[0].shipments[1].status).toBe("CONFIRMED");

  const [{ id: warehouseId }] = (await service("/warehouses")).content;
  const { content: booked } = await service(`/manufacturer-claims${path(part, "receive")}`, {
    body: { warehouseId, article: "ГМ-112", name: "Гидромотор", quantity: 1, expectedReceived: 0 },
  });
  expect(booked.compensations[1].received.part.article).toBe("ГМ-112");
  // The article comes from the receipt above; finding it with quantity 1 shows that the booking
  // reached the stock.
  const [row] = (await service(`/stock?search=${encodeURIComponent("ГМ-112")}`)).content;
  expect(row.quantity).toBe(1);
});
