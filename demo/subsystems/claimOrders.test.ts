/*
 * Checks two kinds of work that follow from claims at the factory. The first test turns a claim
 * into a draft order, refuses a second one and looks for the published order from the dealer's
 * side. The second assigns a batch check and finishes it, reading the statistics again after each
 * change.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";

/**
 * Both tests share this world, so what the first one changes is still there in the second.
 */
const demo = freshDemo();

test("a factory hands the work on a claim to one of its dealers, once", async () => {
  const factory = await demo.signIn("dispatcher@factory.example.com");
  const dealer = await demo.signIn("dispatcher@service.example.com");
  // The dealer's list also holds claims to other makers; only one about this brand has the factory
  // as its recipient.
  const [claim] = (await dealer("/manufacturer-claims?status=OPEN")).content.filter(
    ({ fields }: { fields: { equipment: { manufacturer: string } } }) =>
      fields.equipment.manufacturer === "Горан",
  );
  const path = `/incoming-claims/${claim.id}/service-order`;
  const { machines, sites, dealers } = (await factory(path)).content;
  const draft = { equipmentId: machines[0].id, siteId: sites[0].id, description: "Заменить редуктор" };
  expect((await factory(path, { body: draft })).content.order).toMatchObject({
    listing: null,
    canPublish: true,
  });
  // The claim already has its order, so the same draft is refused although nothing in the body is
  // wrong.
  expect((await factory(path, { body: draft })).code).toBe("INVALID_TRANSITION");
  const handOver = { dealerId: dealers[0].id, city: "Клин" };
  const { content } = await factory(`${path}/publish`, { body: handOver });
  expect(content.order).toMatchObject({ listing: "DEALER", canPublish: false });
  const { items } = (await dealer("/exchange/listings?scope=open")).content;
  // The dealer finds the order by the description typed into the draft, which shows that the text
  // travels from the claim's form to the exchange.
  expect(items).toContainEqual(expect.objectContaining({ description: draft.description, direct: true }));
});

test("a suspicious batch is checked by an employee, who writes what he found", async () => {
  const factory = await demo.signIn("dispatcher@factory.example.com");
  // Fetches anew on each call, so the assertions see what the server keeps and not an earlier
  // answer.
  const checks = async () => (await factory("/incoming-claims/stats?months=3")).content.batchInvestigations;
  const { items, assignees } = await checks();
  const change = (body: object) =>
    factory(`/incoming-claims/batch-investigations/${items[0].key}`, { method: "PATCH", body });
  // The due date must lie in the past, so that the check is overdue as soon as it is assigned.
  await change({ action: "ASSIGN", assigneeId: assignees[0].id, dueOn: "2026-01-10" });
  expect((await checks()).items[0].investigation).toMatchObject({ overdue: true, canFinish: true });
  await change({ action: "FINISH", cause: "Раковины в литье", decision: "Отозвать партию" });
  // Finishing clears overdue even though the due date has passed.
  expect((await checks()).items[0].investigation).toMatchObject({
    overdue: false,
    cause: "Раковины в литье",
  });
});
