/*
 * Plays a warranty claim through the demo's HTTP routes with two signed-in users, the service that
 * files it and the factory that decides on it. The first test is one long sequence in which each
 * step needs the state left by the one before: draft, send, question, reply, acceptance, then a
 * second completion of the repair. State is read back from the service's side, which shows that
 * the factory's decisions reach it. The second test counts the sample claims under each list
 * filter.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";
import { WARRANTY_REPAIRS } from "./warrantySample";

const demo = freshDemo();

test("a claim goes to the factory, which asks, gets its answer and accepts", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const factory = await demo.signIn("dispatcher@factory.example.com");
  const { title } = WARRANTY_REPAIRS.pump;
  const [{ id }] = (await service(`/requests?search=${encodeURIComponent(title)}`)).content.items;
  const state = async () => (await service(`/requests/${id}/manufacturer-claim`)).content;

  // Before the first save there is no claim record, so the form is filled from the prefill, which
  // is worked out from the request.
  const { required, claim: none, prefill } = await state();
  expect({ required, none }).toEqual({ required: true, none: null });
  const draft = {
    manufacturerName: prefill.manufacturer.name,
    ownerName: prefill.ownerName,
    description: prefill.description,
    demand: "REPLACEMENT",
    photoIds: prefill.photos.map((photo: { id: string }) => photo.id),
    engineHours: prefill.fields.engineHours,
  };
  const save = (body: object) => service(`/requests/${id}/manufacturer-claim`, { body });
  const { content: claim } = await save(draft);
  expect(claim.issues).toEqual(["Нет серийного номера машины"]);
  const own = `/manufacturer-claims/${claim.id}`;
  // A draft with open issues can't be sent. The serial number saved below removes the one issue,
  // and the same call is then repeated.
  expect((await service(`${own}/sent`, { method: "POST" })).code).toBe("INVALID_TRANSITION");
  await save({ ...draft, equipmentSerial: "ГР-1" });
  // The draft keeps it; what is proposed comes from the request alone.
  expect(await state()).toMatchObject({
    claim: { fields: { equipment: { serialNumber: "ГР-1" } } },
    prefill: { fields: { equipment: { serialNumber: null } } },
  });
  await service(`${own}/sent`, { method: "POST" });

  const decide = (body: object) => factory(`/incoming-claims/${claim.id}/decide`, { body });
  await decide({ decision: "INFO_REQUESTED", text: "", requestedItems: ["ENGINE_HOURS"] });
  // While the factory waits for an answer, no deadline runs.
  expect((await state()).claim).toMatchObject({ status: "INFO_REQUESTED", deadlineAt: null });
  await service(`${own}/reply`, { body: { text: "Снято со счётчика", engineHours: "6421" } });
  await decide({
    decision: "ACCEPTED",
    text: "Заводской дефект",
    compensations: [{ kind: "LABOR", description: "Замена", hours: 4, rate: 2500 }],
  });
  // The total comes from the single compensation: 4 hours at 2500 make 10,000.
  expect((await state()).claim).toMatchObject({ status: "ACCEPTED", compensationTotal: 10_000 });
  const decided = { verdict: "ACCEPTED", comment: "Заводской дефект" };
  expect((await service(`/requests/${id}`)).content.claim).toMatchObject(decided);

  // Sending the repair back and completing it again, now with a stated failure, must leave the
  // factory's verdict and comment as they were.
  const engineer = await demo.signIn("engineer2@service.example.com");
  await service(`/requests/${id}/return`, { body: { returnReason: "Нет замера давления" } });
  const report = { engineerReport: "Заменил гидронасос, давление в норме.", engineerHours: 4 };
  const failure = { failedUnit: "Гидронасос", failureCause: "MANUFACTURING_DEFECT" };
  const again = await engineer(`/requests/${id}/complete`, { body: { ...report, claim: failure } });
  expect(again.content.claim).toMatchObject(decided);
});

test("the sample has something for every list", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const count = async (status: string) =>
    (await service(`/manufacturer-claims?status=${status}`)).content.length;
  const lists = ["OPEN", "OVERDUE", "DECIDED", "FULFILMENT", "FULFILMENT_OVERDUE", "RETURN", "ALL"];
  // The lists overlap, so the numbers don't add up across them. OPEN and DECIDED are complements,
  // though, and their 4 and 1 make the 5 of ALL.
  expect(await Promise.all(lists.map(count))).toEqual([4, 1, 1, 1, 1, 1, 5]);
});
