/*
 * Drives the demo's estimates over its own API, signed in as people of the customer and of the
 * contractor. Each side looks up its own request for the deal, since the two companies hold
 * separate requests with separate ids. The demo is shared by the tests, so each works on a request
 * of another title and leaves its changes behind.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import { estimateDtoSchema } from "@/estimates/estimateRecords";
import { ARRIVAL_SIDES } from "@/model/requests/requestPhotos";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();
const estimates = z.array(estimateDtoSchema);

/**
 * Takes the first match of the search as the caller sees it, so a title must be distinct enough
 * within that company.
 */
const requestOf = async (call: UserCalls, title: string) =>
  (await call(`/requests?search=${title}`)).content.items[0].id as string;

test("both sides of a deal see the estimate, and a new one takes its place", async () => {
  const contractor = await demo.signIn("dispatcher@service.example.com");
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const path = `/requests/${await requestOf(contractor, "Не держит давление")}/estimates`;
  const send = (rate: number) =>
    contractor(path, { body: { lines: [{ kind: "WORK", name: "Замена насоса", hours: 2, rate }] } });
  await send(60_000);
  await send(2500);
  const theirs = `/requests/${await requestOf(customer, "Не держит давление")}/estimates`;
  // New estimates are put at the front of the store, so the list comes newest first.
  const [newest, older] = fits(estimates, (await customer(theirs)).content);
  expect([newest?.status, older?.status]).toEqual(["SENT", "REVISED"]);
  const approve = (id = "") => customer(`/estimates/${id}/approve`, { body: {} });
  expect((await approve(older?.id)).code).toBe("INVALID_TRANSITION");
  // 2 hours at 2500 make 5000; no VAT rate was sent, so none is added.
  expect((await approve(newest?.id)).content).toMatchObject({ status: "APPROVED", total: 5000 });
});

test("a departure of the act is decided on once", async () => {
  const customer = await demo.signIn("manager@fleet.example.com");
  const path = `/requests/${await requestOf(customer, "Ремонт гидромотора")}/estimate-reconciliation`;
  const { rows, updatedAt } = (await customer(path)).content;
  // Rows with the status SAME have no decisionKey, so a changed one is picked.
  const key = rows.find(({ status }: { status: string }) => status === "CHANGED").decisionKey;
  // Both calls send the updatedAt read before the first decision, which is what makes the second
  // one stale.
  const decide = () =>
    customer(`${path}/decisions`, {
      body: { key, decision: "APPROVED", comment: "Согласны" },
      headers: { "If-Match": updatedAt },
    });
  expect((await decide()).content.rows).toContainEqual(
    expect.objectContaining({ decision: { decision: "APPROVED", comment: "Согласны" } }),
  );
  expect((await decide()).code).toBe("STALE_VERSION");
});

test("a report has no sum yet, and the act that follows it has one", async () => {
  const dispatcher = await demo.signIn("dispatcher@service.example.com");
  const engineer = await demo.signIn("engineer@service.example.com");
  const path = `/requests/${await requestOf(dispatcher, "Греется двигатель")}`;
  for (const kind of ARRIVAL_SIDES) {
    const body = new FormData();
    body.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
    body.append("takenAt", new Date().toISOString());
    body.append("kind", kind);
    await engineer(`${path}/photos`, { body });
  }
  const parts = [{ name: "Патрубок", quantity: 2 }];
  const report = { engineerReport: "Промыл радиатор, заменил патрубки.", engineerHours: 4, parts };
  const done = (await engineer(`${path}/complete`, { body: report })).content;
  const compared = async () => (await dispatcher(`${path}/estimate-reconciliation`)).content;
  // The approved estimate is 3 hours at 2500, so 7500, and with 22% VAT 9150.
  expect(await compared()).toMatchObject({ approvedTotal: 9150, actualTotal: null, delta: null });

  const prices = { parts: [{ id: done.parts[0].id, unitPrice: 500 }], laborRate: 2500, vatRate: 22 };
  await dispatcher(`${path}/pricing`, { method: "PATCH", body: prices });
  await dispatcher(`${path}/close`, { body: {} });
  // Labor of 4 × 2500 and parts of 2 × 500 make 11 000, or 13 420 with VAT; less 9150 that leaves
  // 4270. The row's own total of 1000 is without VAT.
  expect(await compared()).toMatchObject({
    actualTotal: 13_420,
    delta: 4270,
    rows: [{ status: "UNALLOCATED" }, { status: "ADDED", actual: { total: 1000 } }],
  });
});
