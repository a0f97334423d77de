/*
 * Plays deals between a customer and a contractor through the demo's routes, signed in as users of
 * both companies. Each company has its own request for the same job, so tests look up two paths by
 * one title: `theirs` for the customer's and `own` for the contractor's. What one side does is
 * then checked through what the other side reads. The sums are the core of the later tests: they
 * follow an agreed price into the act, the invoice, the budget and the costs.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import { actRevisionBasisSchema, actRevisionDtoSchema } from "@/exchange/revisions/revisionRecords";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { requestListPageSchema } from "@/model/requests/requestList";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();

/**
 * Takes the first request the search returns to this user, so the same title leads each company to
 * its own id. With no match the access to `id` throws and the test fails there.
 */
const requestOf = async (calls: UserCalls, title: string) => {
  const { content } = await calls(`/requests?pageSize=100&search=${encodeURIComponent(title)}`);
  return `/requests/${fits(requestListPageSchema, content).items[0]!.id}`;
};
const detail = async (calls: UserCalls, path: string) =>
  fits(requestDetailSchema, (await calls(path)).content);

// The contractor offers a new price and time, the customer finds the offer on its own request and
// accepts it, and the contractor's request then carries both.
test("other terms hold once the customer agrees, and both see them", async () => {
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const title = "Не держит давление гидросистема";
  const [theirs, own] = [await requestOf(customer, title), await requestOf(contractor, title)];
  const changes = `${own}/contract-changes`;
  const comment = "Износ насоса, нужна замена";
  // An offer that changes neither price nor time is refused, and the error points to `price`.
  const none = { price: null, plannedAt: null, comment };
  expect((await contractor(changes, { body: none })).content.error.details[0].field).toBe("price");
  const plannedAt = "2027-01-12T03:00:00.000Z";
  await contractor(changes, { body: { price: 96_000, plannedAt, comment } });
  const [change] = (await detail(customer, theirs)).contractor!.changes;
  expect(change).toMatchObject({ status: "PENDING", price: 96_000 });
  await customer(`${theirs}/contract-changes/${change!.id}/accept`, { method: "POST" });
  expect(await detail(contractor, own)).toMatchObject({ plannedAt, source: { price: 96_000 } });
});

// One addition is approved before the offer and one after it. Only the later one may raise the
// price, whichever way the offer was made.
test.each(["new terms", "an estimate"])(
  "an addition approved after the offer of %s comes on top",
  async (offered) => {
    const customer = await demo.signIn("admin@fleet.example.com");
    const contractor = await demo.signIn("dispatcher@service.example.com");
    const title = "Не держит давление гидросистема";
    const [theirs, own] = [await requestOf(customer, title), await requestOf(contractor, title)];
    // The contractor sends the addition at once and the customer approves it. The two calls use
    // different keys, so they make two separate additions.
    const approve = async (key: string, rate: number) => {
      const lines = [{ kind: "WORK", name: "Промывка", hours: 1, rate }];
      const clientCreatedAt = new Date().toISOString();
      const body = { key, reason: "Стружка в баке", lines, clientCreatedAt, send: true };
      const { id } = (await contractor(`${own}/additions`, { body })).content;
      await customer(`/additions/${id}/approve`, { body: {} });
    };
    await approve("addition-1", 1000);
    if (offered === "new terms") {
      const body = { price: 61_000, plannedAt: null, comment: "Нужна замена насоса" };
      await contractor(`${own}/contract-changes`, { body });
    } else {
      const lines = [{ kind: "WORK", name: "Замена насоса", hours: 1, rate: 50_000 }];
      await contractor(`${own}/estimates`, { body: { lines, vatRate: 22 } });
    }
    await approve("addition-2", 2000);
    const [change] = (await detail(customer, theirs)).contractor!.changes;
    const [estimate] = (await customer(`${theirs}/estimates`)).content;
    // In the estimate case there is no change to accept, so the customer approves the estimate
    // instead.
    if (change) await customer(`${theirs}/contract-changes/${change.id}/accept`, { method: "POST" });
    else await customer(`/estimates/${estimate.id}/approve`, { body: {} });
    // Both ways come to 61 000: as the price offered, or as 50 000 plus 22% VAT. The second
    // addition puts 2000 plus VAT, 2440, on top. The first, 1220 with VAT, is not added again.
    expect((await detail(contractor, own)).source!.price).toBe(63_440);
  },
);

test("a closed deal is reviewed, answered and complained about", async () => {
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const title = "Ремонт гидромотора хода";
  const [theirs, own] = [await requestOf(customer, title), await requestOf(contractor, title)];
  await customer(`${theirs}/review`, { body: { rating: 2, comment: "Долго ждали" } });
  // The edit comes before the reply and replaces both fields: null clears the comment, as the
  // final check shows.
  await customer(`${theirs}/review`, { method: "PATCH", body: { rating: 3, comment: null } });
  await contractor(`${own}/review/reply`, { body: { reply: "Ждали деталь" } });
  await contractor(`${own}/review/complaint`, { body: { reason: "Отзыв о другой заявке" } });
  expect((await detail(contractor, own)).source).toMatchObject({
    review: { rating: 3, comment: null, reply: "Ждали деталь" },
    reviewComplaint: { status: "OPEN" },
  });
});

// A handed-over act goes through one refused and one approved revision, and the register and the
// budget are then checked for the approved sum.
test("the act of a deal is corrected, refused, and corrected once more", async () => {
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const title = "Ремонт гидромотора хода";
  // The register belongs to the customer's company here, so its admin does the handing over.
  const accountant = await demo.signIn("admin@fleet.example.com");
  const revisions = "repair-record/act-revisions";
  const theirs = `${await requestOf(customer, title)}/${revisions}`;
  const own = `${await requestOf(contractor, title)}/${revisions}`;
  const listed = async (answer: ReturnType<UserCalls>) =>
    fits(z.array(actRevisionDtoSchema), (await answer).content);
  // Reads the basis afresh for each proposal, because its `revisionId` and `sourceVersion` have to
  // be sent back with the new amount. The newest revision comes first in the answer, hence the
  // `[0]`.
  const propose = async (after: number) => {
    const { rows, ...basis } = fits(actRevisionBasisSchema, (await contractor(`${own}/basis`)).content);
    const { sourceVersion, revisionId } = basis;
    const lines = [{ key: rows[0]!.key, after }];
    const body = { reason: "Другой мотор", revisionId, sourceVersion, lines };
    return (await listed(contractor(own, { body })))[0]!;
  };
  const booked = async () => {
    const { completedAt } = await detail(customer, await requestOf(customer, title));
    // The first seven characters of an ISO moment are its month, such as "2027-01", the form the
    // register asks for.
    const month = completedAt!.slice(0, 7);
    const { items } = (await accountant(`/deal-register?month=${month}`)).content;
    const { id, documents } = items.find((item: { title: string }) => item.title === title);
    return { month, requestId: id, ...documents[0] };
  };
  const { month, requestId, key, version } = await booked();
  // Has to come before the revisions: only an act that accounting already has can turn into
  // CHANGED.
  await accountant("/deal-register/handoff", { body: { month, documents: [{ requestId, key, version }] } });
  const first = await propose(90_000);
  const refusal = { approve: false, note: "Дорого" };
  await listed(customer(`${theirs}/${first.id}/decide`, { body: refusal }));
  const second = await propose(80_000);
  await listed(contractor(`${own}/${second.id}/remind`, { body: {} }));
  const approved = await listed(customer(`${theirs}/${second.id}/decide`, { body: { approve: true } }));
  // Newest first: the proposal of 80 000 was approved, the earlier one of 90 000 refused.
  expect(approved.map(({ status }) => status)).toEqual(["APPROVED", "REJECTED"]);
  expect((await contractor(`${own}/basis`)).content.rows[0].amount).toBe(80_000);
  // The new total gives the act another version than the one handed over.
  expect((await booked()).handoff).toBe("CHANGED");
  const agreements = (await accountant("/agreements")).content;
  expect(agreements[0].budget).toMatchObject({ accepted: 80_000, remaining: 20_000 });
});

// Once the work is closed, newly agreed terms and additions leave the money as it was until a
// revision of the act takes them in.
test("what is agreed on after the act gets into it by a revision alone", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const contractor = await demo.signIn("admin@service.example.com");
  const engineer = await demo.signIn("engineer2@service.example.com");
  const title = "Не держит давление гидросистема";
  const [theirs, own] = [await requestOf(customer, title), await requestOf(contractor, title)];
  const offer = (price: number) =>
    contractor(`${own}/contract-changes`, { body: { price, plannedAt: null, comment: "Нужен новый насос" } });
  const accept = async () => {
    const [change] = (await detail(customer, theirs)).contractor!.changes;
    await customer(`${theirs}/contract-changes/${change!.id}/accept`, { method: "POST" });
  };
  await offer(40_000);
  await accept();
  // Left unanswered on purpose of the scenario: the customer accepts this second offer only after
  // the closing, when the act already stands at 40 000.
  await offer(50_000);
  await engineer(`${own}/arrive`, { method: "POST" });
  // The engineer arrives and sends a photo for each side before completing the work; then the
  // contractor closes, and after it the customer.
  for (const kind of ARRIVAL_SIDES) {
    const body = new FormData();
    body.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
    body.append("takenAt", new Date().toISOString());
    body.append("kind", kind);
    await engineer(`${own}/photos`, { body });
  }
  const report = { engineerReport: "Заменил насос, проверил под нагрузкой.", engineerHours: 2, parts: [] };
  await engineer(`${own}/complete`, { body: report });
  await contractor(`${own}/close`, { method: "POST" });
  await customer(`${theirs}/close`, { method: "POST" });

  const costs = async () => (await customer("/fleet-costs?months=3")).content.totals.contractor;
  const sums = async () => ({
    invoice: (await customer(`${theirs}/payment`)).content.payment.invoice.amount,
    accepted: (await customer("/agreements")).content[0].budget.accepted,
    costs: await costs(),
  });
  // The snapshot is taken after the closing and before the second offer is accepted, so the later
  // comparisons show what each step changed.
  const before = await sums();
  expect(before).toMatchObject({ invoice: 40_000, accepted: 162_000 });
  await accept();
  const lines = [{ kind: "WORK", name: "Промывка", hours: 1, rate: 1000 }];
  const found = { key: "addition-1", reason: "Стружка в баке", lines, send: true };
  const body = { ...found, clientCreatedAt: new Date().toISOString() };
  const { id } = (await contractor(`${own}/additions`, { body })).content;
  await customer(`/additions/${id}/approve`, { body: {} });
  // The accepted 50 000 and the approved addition have moved neither invoice, budget nor costs.
  expect(await sums()).toEqual(before);

  const revisions = "repair-record/act-revisions";
  const basis = async () =>
    fits(actRevisionBasisSchema, (await contractor(`${own}/${revisions}/basis`)).content);
  // `rows` is the act as it stands, and `sourceChanges` lists what was agreed on since: the new
  // base price, and the addition under its own id at 1000 plus 22% VAT, 1220.
  const { rows, sourceChanges, sourceVersion, revisionId } = await basis();
  expect(rows).toMatchObject([{ key: "base", amount: 40_000 }]);
  expect(sourceChanges).toMatchObject([
    { key: "base", amount: 50_000 },
    { key: id, amount: 1220 },
  ]);
  // For the new terms they have settled on less.
  const sent = [
    { key: "base", after: 45_000 },
    { key: id, after: 1220 },
  ];
  const proposal = { reason: "Согласовано после акта", sourceVersion, revisionId, lines: sent };
  const [{ id: revision }] = (await contractor(`${own}/${revisions}`, { body: proposal })).content;
  await customer(`${theirs}/${revisions}/${revision}/decide`, { body: { approve: true } });
  // With the revision approved, its amounts become the rows and nothing is left to take in.
  expect(await basis()).toMatchObject({ rows: [{ amount: 45_000 }, { amount: 1220 }], sourceChanges: [] });
  // 45 000 and 1220 make 46 220, which is 6220 above the first invoice. The budget grows by the
  // same 6220, from 162 000 to 168 220, and the costs by 622 000, as they are counted in
  // hundredths.
  expect(await sums()).toEqual({ invoice: 46_220, accepted: 168_220, costs: before.costs + 622_000 });

  // After the closing, new terms and a new estimate are both turned away with the same message,
  // though the addition above still went through.
  const refusals = [
    await offer(60_000),
    await contractor(`${own}/estimates`, { body: { lines, vatRate: 22 } }),
  ];
  for (const { content } of refusals) expect(content.error.message).toBe("Работы уже сданы");
});
