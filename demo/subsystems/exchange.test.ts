/*
 * Follows requests through the exchange from both sides: publishing, offering, accepting, and what
 * becomes of the deal after that. Accepting an offer gives the contractor a request of its own, so
 * the tests switch between two ids for the same works and check that changes on one side show on
 * the other. Answers that matter are also parsed with the schemas of the model. The demo is
 * shared, and each test starts from a different sample request.
 */
import { expect, test } from "vitest";
import { customerOffersSchema, exchangeListingPageSchema } from "@/model/exchange/listings";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { requestListPageSchema } from "@/model/requests/requestList";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();
/**
 * Serves to find the request among the customer's drafts and again in the contractor's feed, where
 * the listing has an id of its own.
 */
const TITLE = "Трещина в раме кузова";

test("a request goes to the exchange, and becomes a deal that both companies see", async () => {
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const drafts = fits(requestListPageSchema, (await customer("/requests?status=DRAFT")).content);
  const { id, number } = drafts.items.find(({ title }) => title === TITLE)!;
  // The price may be null only because the mode is OFFERS; any other mode is refused without one.
  const published = { mode: "OFFERS", price: null, city: "Красноярск", offersHours: 24 };
  expect((await customer(`/requests/${id}/listing`, { body: published })).status).toBe(201);

  const feed = fits(exchangeListingPageSchema, (await contractor("/exchange/listings?scope=open")).content);
  const listing = feed.items.find(({ title }) => title === TITLE)!;
  expect(listing.description).not.toContain("555");
  const offer = { price: 52_000, startAt: "2027-01-12T03:00:00.000Z", durationHours: 6, comment: "" };
  await contractor(`/exchange/listings/${listing.id}/offer`, { body: offer });
  // The offer is read back from the customer's side, as accepting needs its id and goes by the id
  // of the request, not of the listing.
  const offers = fits(customerOffersSchema, (await customer(`/requests/${id}/offers`)).content);
  await customer(`/requests/${id}/offers/${offers[0]!.id}/accept`, { method: "POST" });

  // Accepting writes the contractor's new request onto the offer, and that is the way for the
  // contractor to find it.
  const { myOffer } = (await contractor(`/exchange/listings/${listing.id}`)).content;
  const own = `/requests/${myOffer.contractorRequest.id}`;
  // The contractor's request begins as a draft although the customer's is already assigned: the
  // contractor has yet to name an engineer. Its source holds the customer's number and the agreed
  // price.
  expect(fits(requestDetailSchema, (await contractor(own)).content)).toMatchObject({
    status: "DRAFT",
    source: { number, price: 52_000 },
    contractor: null,
  });
  const engineers = (await contractor("/users?role=ENGINEER")).content;
  await contractor(`${own}/assign`, { body: { engineerId: engineers[0].id } });
  const lines = [{ kind: "WORK", name: "Усиление рамы", hours: 2, rate: 3000 }];
  // The start of the offer is reused here merely as a valid time.
  const addition = { key: "addition-1", reason: "Вторая трещина", lines, clientCreatedAt: offer.startAt };
  await contractor(`${own}/additions`, { body: { ...addition, send: true } });
  // The contractor filed the addition on its own request, yet the customer finds and approves it
  // on the other one.
  const [asked] = (await customer(`/requests/${id}`)).content.additions;
  await customer(`/additions/${asked.id}/approve`, { body: {} });
  expect((await contractor(own)).content.additions).toMatchObject([{ status: "APPROVED" }]);
  // The addition is 2 × 3000 = 6000, or 7320 with 22% VAT, and 52 000 + 7320 = 59 320. The
  // customer also sees the engineer whom the contractor assigned.
  expect(fits(requestDetailSchema, (await customer(`/requests/${id}`)).content)).toMatchObject({
    status: "ASSIGNED",
    source: null,
    // The addition is paid for on top of the offer.
    contractor: { price: 59_320, request: { assignee: { fullName: engineers[0].fullName } } },
  });
  const { equipment } = (await customer(`/requests/${id}`)).content;
  const { requests } = (await customer(`/equipment/${equipment.id}/history`)).content;
  // The contractor's request names the same machine. If it turned up in the customer's history,
  // opening it would fail here, so each entry is fetched.
  for (const repair of requests) expect((await customer(`/requests/${repair.id}`)).status).toBe(200);
});

// The sample listing of this request starts with three offers, so the count of 0 shows that they
// no longer stand once it is withdrawn.
test("a request leaves the exchange once an own engineer does the works", async () => {
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const [{ id }] = (await customer("/requests?search=Замена уплотнений бортового")).content.items;
  const [engineer] = (await customer("/users?role=ENGINEER")).content;
  await customer(`/requests/${id}/assign`, { body: { engineerId: engineer.id } });
  const { listing } = (await customer(`/requests/${id}`)).content;
  expect(listing).toMatchObject({ status: "WITHDRAWN", open: false, offersCount: 0 });
});

test("a listing that asks for money in advance makes a deal that does so too, and gives it back if that is cancelled", async () => {
  const customer = await demo.signIn("dispatcher@factory.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const { items } = fits(exchangeListingPageSchema, (await contractor("/exchange/listings")).content);
  const { id, title } = items.find(({ customerPayment }) => customerPayment?.mode === "PREPAY")!;
  // No price is sent: the listing has a fixed one, and the offer takes it over.
  const body = { startAt: "2027-01-12T03:00:00.000Z", durationHours: 6 };
  await contractor(`/exchange/listings/${id}/offer`, { body });
  const drafts = (await customer(`/requests?status=DRAFT&search=${encodeURIComponent(title)}`)).content;
  // The search may match several drafts by title, so the one on the exchange is picked.
  const request = drafts.items.find(({ onExchange }: { onExchange: boolean }) => onExchange);
  const [offer] = (await customer(`/requests/${request.id}/offers`)).content;
  await customer(`/requests/${request.id}/offers/${offer.id}/accept`, { method: "POST" });
  const { myOffer } = (await contractor(`/exchange/listings/${id}`)).content;
  // Each side asks with its own request id, and both should arrive at the same invoice.
  const paid = async (call: typeof customer, own: string) =>
    (await call(`/requests/${own}/payment`)).content.payment;
  const theirs = await paid(customer, request.id);
  // The amount is the whole fixed price of the sample listing.
  expect(theirs).toMatchObject({ mode: "PREPAY", invoice: { kind: "PREPAYMENT", amount: 45_000 } });
  expect((await paid(contractor, myOffer.contractorRequest.id)).invoice).toEqual(theirs.invoice);
  // A factory has no place to approve an estimate.
  const { source } = (await contractor(`/requests/${myOffer.contractorRequest.id}`)).content;
  expect(source.estimateExpected).toBe(false);

  await customer(`/requests/${request.id}/cancel`, { body: { cancelReason: "Машину продали" } });
  // Cancelling must leave the invoice as it was and only add the refund of the full amount;
  // toEqual would fail on any other difference.
  expect((await paid(customer, request.id)).invoice).toEqual({
    ...theirs.invoice,
    refund: { status: "PLANNED", amount: 45_000 },
  });
});
