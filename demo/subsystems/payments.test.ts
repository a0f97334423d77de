/*
 * Checks the money of deals from a bank payment to a paid invoice, the details missing for a
 * company's own invoice, and what a cancellation does to a bill. The first two tests go through
 * the calls of signed-in users and share one demo, so what one changes remains for the next. The
 * last works directly on a world of its own.
 */
import { expect, test } from "vitest";
import type { BankPayment } from "@/finance/bank/bankRecords";
import { toKopecks } from "@/model/money/money";
import { freshDemo, type UserCalls } from "../freshDemo";
import { newWorld } from "../world";
import { dealInvoices } from "./payments";

const demo = freshDemo();

test("a payment that the bank brings pays the invoice of its deal, for both sides", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const contractor = await demo.signIn("owner@solo.example.com");
  const owner = await demo.signIn("platform@solo.example.com");
  // Finds the request by its title separately for each side, because customer and contractor each
  // have their own request for the deal.
  const read = async (call: UserCalls) => {
    const { items } = (await call("/requests?search=Сварка рамы")).content;
    const path = `/requests/${items[0].id}`;
    const { invoice } = (await call(`${path}/payment`)).content.payment;
    return { invoice, papers: (await call(`${path}/deal-documents`)).content.files };
  };
  const before = await read(customer);
  expect(before).toEqual(await read(contractor));
  expect(before.invoice.statusText).not.toBe("Оплачен");

  const payments: BankPayment[] = (await owner("/platform/payments/bank-payments")).content;
  const { id, candidates } = payments.find((one) => one.candidates.length > 0)!;
  expect(candidates).toMatchObject([{ number: before.invoice.number, outstanding: before.invoice.amount }]);
  // The call takes the outstanding sum in kopecks, while the invoice gives it in rubles.
  const expectedOutstandingKop = toKopecks(before.invoice.amount);
  const body = { invoiceId: before.invoice.id, expectedOutstandingKop };
  await owner(`/platform/payments/bank-payments/${id}/match`, { body });
  for (const side of [customer, contractor])
    expect((await read(side)).invoice).toMatchObject({ statusText: "Оплачен", payout: { amount: 89_280 } });
});

test("a customer's taxpayer number is missed only where he has none", async () => {
  const dispatcher = await demo.signIn("admin@service.example.com");
  const owners = async (title: string) => {
    const { items } = (await dispatcher(`/requests?search=${title}`)).content;
    // Readiness answers with an error while a request has neither a deal nor an act, so the
    // request is closed first.
    await dispatcher(`/requests/${items[0].id}/close`, { body: {} });
    const { issues } = (await dispatcher(`/requests/${items[0].id}/payment-readiness`)).content;
    return issues.map(({ owner }: { owner: string }) => owner);
  };
  expect(await owners("Заменить башмаки")).toEqual(["CONTRACTOR"]);
  // The order matters to toEqual: the customer's issue is listed before the contractor's.
  expect(await owners("Заменить стартер")).toEqual(["CUSTOMER", "CONTRACTOR"]);
});

test("nobody has to pay the invoice of a cancelled deal", () => {
  const world = newWorld();
  const { deal } = world.requests.find(({ title }) => title === "Не держит давление гидросистема")!;
  // Prepaid makes the deal billable without waiting for acceptance.
  Object.assign(deal!, { prepaid: true, price: 90_000 });
  // Without this entry the bill would count as paid in full, and a paid bill stays PAID after a
  // cancellation.
  world.payments.received.set(deal!.contractors.id, { amount: 0, paidOn: null });
  const before = dealInvoices(world);
  deal!.customers.status = "CANCELLED";
  // Comparing by index works because both lists follow the unchanged order of the requests. The
  // single expected element also shows that no other invoice changed.
  const changed = dealInvoices(world).filter(({ status }, index) => status !== before[index]!.status);
  expect(changed).toMatchObject([{ amount: 90_000, status: "CANCELLED" }]);
});
