/*
 * Plays through what dispatchers write into requests, over the demo's routes and with several
 * companies' users. The tests create or find their records by search and then follow the effects
 * elsewhere: in customers' messages, agreement budgets, fleet costs and access to stock. All of
 * them share one demo, so what one test changes is there for the next.
 */
import { expect, test } from "vitest";
import { requestDetailSchema } from "@/model/requests/requestDetail";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a new client, site and machine make a request, which then moves elsewhere", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const inn = "6900000029";
  const client = await call("/clients", {
    body: { kind: "LEGAL", name: "ООО «Грунт»", inn, bankName: null },
  });
  // The client just created must be found by its tax number, and only once.
  expect((await call("/catalog-dedup/check", { body: { kind: "clients", inn } })).content).toHaveLength(1);
  const clientId = client.content.id;
  const site = await call("/sites", { body: { name: "Карьер-7", address: "Тверь", clientId } });
  const machine = { manufacturer: "Горан", model: "ЭГ-500", kind: "Экскаватор", clientId, plateNumber: "А1" };
  const { content: equipment } = await call("/equipment", { body: machine });
  expect((await call(`/equipment?clientId=${clientId}`)).content.items).toEqual([equipment]);

  const body = {
    title: "Не заводится",
    description: "Стартер щёлкает",
    type: "REPAIR",
    equipmentId: equipment.id,
    siteId: site.content.id,
  };
  // The answer also has to pass the schema of a request's detail, not just contain the fields
  // compared below.
  const created = fits(requestDetailSchema, (await call("/requests", { body })).content);
  expect(created).toMatchObject({ status: "DRAFT", client: { id: clientId }, site: { name: "Карьер-7" } });

  const path = `/requests/${created.id}`;
  const photo = new FormData();
  photo.append("file", new File(["jpeg"], "photo.jpg", { type: "image/jpeg" }));
  await call(`${path}/problem-photos`, { body: photo });
  // Takes the version as an argument, so the same correction can be sent first with an old version
  // and then with a fresh one.
  const change = (ifMatch: string) =>
    call(path, { method: "PATCH", body: { title: "Заводится" }, headers: { "If-Match": ifMatch } });
  // The upload of the photo has changed the request since it was created, so the version from its
  // creation is out of date.
  expect((await change(created.updatedAt)).code).toBe("STALE_VERSION");
  const { content: fresh } = await call(path);
  // The correction sends only a title, so the photo and the site must come through untouched.
  expect(fits(requestDetailSchema, (await change(fresh.updatedAt)).content)).toMatchObject({
    title: "Заводится",
    photos: [{ kind: "PROBLEM" }],
    site: { name: "Карьер-7" },
  });
});

test("an engineer of his own starts at once what he writes down", async () => {
  const call = await demo.signIn("owner@solo.example.com");
  const machine = (await call("/equipment")).content.items[0];
  const [site] = (await call("/sites")).content;
  const place = { equipmentId: machine.id, siteId: site.id };
  const texts = { title: "Замена ремня", description: "Ремень порван", type: "REPAIR", start: true };
  // With start set, the request skips the draft and comes back already in progress and assigned to
  // its author.
  const { content } = await call("/requests", { body: { ...texts, ...place } });
  expect(content).toMatchObject({ status: "IN_PROGRESS", assignedTo: { fullName: "Ершов Павел Семёнович" } });
});

test("a repeat made of a customer's message settles the message", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [message] = (await call("/intakes")).content;
  const [site] = (await call(`/sites?clientId=${message.equipment.clientId}`)).content;
  // repeatIntakeId is what ties the new request to the message; the machine is taken from the
  // message and the site from the same client.
  const place = { equipmentId: message.equipment.id, siteId: site.id, repeatIntakeId: message.id };
  const texts = { title: "Снова течёт", description: "После ремонта", type: "REPAIR" };
  const { id } = (await call("/requests", { body: { ...texts, ...place } })).content;
  expect((await call(`/intakes/${message.id}`)).content).toMatchObject({
    status: "CONVERTED",
    request: { id },
  });
});

test("a few words are enough for what an outside contractor has done", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  const [{ id }] = (await call("/requests?search=Ремонт поворотного")).content.items;
  // The steps are awaited one by one, since the order of acceptance and arrival matters.
  for (const step of ["ACCEPT", "ARRIVE"]) await call(`/requests/${id}/external-step`, { body: { step } });
  const act = new FormData();
  act.append("file", new File(["jpeg"], "act.jpg", { type: "image/jpeg" }));
  await call(`/requests/${id}/external-act`, { body: act });
  const manager = await demo.signIn("admin@fleet.example.com");
  // Reads the agreement's budget and the contractor costs together, so that the same figures can
  // be compared before completion, after it and after closing.
  const counted = async () => {
    const agreements = (await manager("/agreements")).content;
    const { budget } = agreements.find(({ number }: { number: string }) => number === "17/26");
    const { contractor } = (await manager("/fleet-costs?months=3")).content.totals;
    return { ...budget, contractor };
  };
  // Only the growth of the costs is checked, as the demo already holds others.
  const { contractor: before } = await counted();
  const body = { engineerReport: "Сменил опору", price: 18_500 };
  expect((await call(`/requests/${id}/external-complete`, { body })).content).toMatchObject({
    status: "COMPLETED_BY_ENGINEER",
    externalPrice: 18_500,
  });
  // Completed but not yet closed work counts as committed: 18,500 is in openCommitted, nothing is
  // accepted and the fleet's costs have not moved.
  expect(await counted()).toMatchObject({ openCommitted: 18_500, accepted: 0, contractor: before });
  await call(`/requests/${id}/close`, { method: "POST" });
  // The costs are counted in hundredths while the price and the budget are in whole units: 18,500
  // becomes 1,850,000.
  const contractor = before + 1_850_000;
  expect(await counted()).toMatchObject({ openCommitted: 0, accepted: 18_500, contractor });
});

test("who drives to another engineer's machine once more reads its parts", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [{ id }] = (await call("/requests?search=Скрипит поворотная")).content.items;
  const path = `/requests/${id}/follow-up-visits`;
  const orlov = await demo.signIn("engineer@service.example.com");
  const custody = () => orlov(`/requests/${id}/stock-custody`);
  // Before the visit is handed over, this engineer cannot see the request's parts at all, so the
  // answer is 404 and not an empty list.
  expect((await custody()).status).toBe(404);
  const { visits, engineers } = (await call(path)).content;
  // The day is cut from a UTC time, so it is tomorrow by UTC and not by local time.
  const tomorrow = new Date(Date.now() + 86_400_000).toISOString().slice(0, 10);
  const ill = `engineerId=${visits[0].edit.engineerId}&from=${tomorrow}&minutes=60`;
  const [free] = (await call(`${path}/options?${ill}`)).content;
  // The search starts from tomorrow, yet the first free slot of the visit's present engineer lies
  // more than three days ahead.
  expect(Date.parse(free.startsAt)).toBeGreaterThan(Date.now() + 3 * 86_400_000);
  const { id: engineerId } = engineers.find(({ name }: { name: string }) => name.startsWith("Орлов"));
  const [{ id: visitId, edit, purpose, startsAt, endsAt }] = visits;
  // The visit keeps its purpose and times and changes only its engineer; the revision has to be
  // the one just read.
  const moved = { action: "MOVE", reason: "Зуев заболел", revision: edit.revision, engineerId };
  const body = { ...moved, purpose, startsAt, endsAt };
  expect((await call(`${path}/${visitId}`, { method: "PATCH", body })).status).toBe(204);
  // The same call that gave 404 now succeeds, so access follows the visit.
  expect((await custody()).status).toBe(200);
});

test("a contractor puts off a deal's request, though the machine and the site are his customer's", async () => {
  const call = await demo.signIn("dispatcher@service.example.com");
  const [{ id }] = (await call("/requests?search=Не держит давление")).content.items;
  const plannedAt = "2027-01-14T03:00:00.000Z";
  // Neither a machine nor a site is sent, so the route must not look for them among the
  // contractor's own.
  const change = { method: "PATCH", body: { plannedAt } };
  expect((await call(`/requests/${id}`, change)).content).toMatchObject({ plannedAt });
});
