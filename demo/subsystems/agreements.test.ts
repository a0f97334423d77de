/*
 * Runs the demo through its HTTP routes as several signed-in users and checks what each side of an
 * agreement gets to see. The tests change requests, limits and deals, yet rely on the figures of
 * the sample data, so each has to start from a fresh world. Answers are mostly passed through the
 * exchange schemas, so a changed shape fails here too.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import {
  agreementDtoSchema,
  contractorAgreementSchema,
  deadlineGroupSchema,
} from "@/exchange/agreements/agreementRecords";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a request sent under an agreement is shown to its contractor alone", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const all = fits(z.array(agreementDtoSchema), (await customer("/agreements")).content);
  fits(z.array(deadlineGroupSchema), (await customer("/agreements/deadlines")).content);
  // The send route refuses a request that is already on the exchange, so the test needs a draft
  // that isn't there yet.
  const drafts = (await customer("/requests?status=DRAFT")).content.items;
  const { id: requestId, title } = drafts.find(({ onExchange }: { onExchange: boolean }) => !onExchange);
  const { id } = all.find(({ name }) => name.startsWith("ИП"))!;
  const sent = await customer(`/agreements/${id}/send`, { body: { requestId } });
  expect(sent.content).toMatchObject({ price: null, target: { name: "ИП Ершов П. С." } });
  // The listing is looked up by the title of the request, as seen by the given user.
  const sees = async (email: string) => {
    const contractor = await demo.signIn(email);
    const { items } = (await contractor("/exchange/listings?scope=open")).content;
    return items.some((listing: { title: string }) => listing.title === title);
  };
  expect(await sees("owner@solo.example.com")).toBe(true);
  expect(await sees("dispatcher@service.example.com")).toBe(false);
});

test("both sides of an agreement see its new limit", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  // Fetches anew at each call, so the second one shows what the customer's change did.
  const theirs = async () =>
    fits(z.array(contractorAgreementSchema), (await contractor("/agreements/as-contractor")).content)[0]!;
  const { id } = await theirs();
  await customer(`/agreements/${id}`, { method: "PATCH", body: { budgetLimit: null } });
  // Without a limit there is nothing to subtract from, so remaining is null as well, not 0.
  expect((await theirs()).budget).toMatchObject({ limit: null, remaining: null });
});

test("a finished repair is no longer due", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const engineer = await demo.signIn("engineer2@service.example.com");
  // The first group is the first contract of the sample, with one repair due in six hours and one
  // response that came ten hours late.
  const group = async () =>
    fits(z.array(deadlineGroupSchema), (await customer("/agreements/deadlines")).content)[0]!;
  expect(await group()).toMatchObject({ soon: 1, late: 1 });
  const search = encodeURIComponent("Не держит давление гидросистема");
  const [{ id }] = (await engineer(`/requests?search=${search}`)).content.items;
  await engineer(`/requests/${id}/arrive`, { method: "POST" });
  for (const kind of ARRIVAL_SIDES) {
    const body = new FormData();
    body.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
    body.append("takenAt", new Date().toISOString());
    body.append("kind", kind);
    await engineer(`/requests/${id}/photos`, { body });
  }
  const report = { engineerReport: "Заменил насос, давление в норме.", engineerHours: 4 };
  await engineer(`/requests/${id}/complete`, { body: report });
  const { soon, late, requests } = await group();
  // The repair was still ahead of its deadline, so it moves from SOON to ON_TIME. The late one is
  // the response, which finishing the repair can't mend.
  expect({ soon, late }).toEqual({ soon: 0, late: 1 });
  expect(requests[0]!.checks[1]).toMatchObject({ state: "ON_TIME", doneAt: expect.any(String) });
});

test("a cancelled deal leaves nothing to decide, to pay or to wait for", async () => {
  const customer = await demo.signIn("admin@fleet.example.com");
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const search = encodeURIComponent("Не держит давление гидросистема");
  // Each side has a request of its own for the same deal, with the same title but another id, so
  // the search runs once per user.
  const idFor = async (call: typeof customer) =>
    (await call(`/requests?search=${search}`)).content.items[0].id as string;
  const [theirs, own] = [await idFor(contractor), await idFor(customer)];
  const proposal = { price: 90_000, plannedAt: null, comment: "Нужен новый насос" };
  // An accepted price change is what gives the deal its 90 000, the sum expected below as
  // committed.
  await contractor(`/requests/${theirs}/contract-changes`, { body: proposal });
  const [change] = (await customer(`/requests/${own}`)).content.contractor.changes;
  await customer(`/requests/${own}/contract-changes/${change.id}/accept`, { method: "POST" });
  const lines = [{ kind: "WORK", name: "Замена насоса", hours: 4, rate: 2500 }];
  await contractor(`/requests/${theirs}/estimates`, { body: { lines, vatRate: 22 } });

  // Gathers the numbers from four screens in one object, so that the same set is compared before
  // and after the cancellation.
  const figures = async () => {
    const [agreement] = fits(z.array(agreementDtoSchema), (await customer("/agreements")).content);
    const [group] = fits(z.array(deadlineGroupSchema), (await customer("/agreements/deadlines")).content);
    const { items } = (await customer("/approvals")).content;
    return {
      committed: agreement!.budget!.openCommitted,
      soon: group!.soon,
      decisions: items.filter(({ requestId }: { requestId: string }) => requestId === own).length,
      estimates: (await customer("/fleet/overview")).content.estimatesPending,
    };
  };
  expect(await figures()).toEqual({ committed: 90_000, soon: 1, decisions: 2, estimates: 1 });
  await customer(`/requests/${own}/cancel`, { body: { cancelReason: "Машину продали" } });
  // The group is still there to read, since the contract's other work isn't cancelled; only the
  // figures of this deal fall to 0.
  expect(await figures()).toEqual({ committed: 0, soon: 0, decisions: 0, estimates: 0 });
});
