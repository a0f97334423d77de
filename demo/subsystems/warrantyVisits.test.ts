/*
 * Walks warranty visits through the demo's routes as a service, a fleet and a factory, with a
 * hired crew joining in the first test. Each write to a visit that already exists carries the
 * version its sender last read, so most steps read the visit again before they send. The tests
 * check what the routes store by reading it back, and check refusals by their error code. Between
 * them they cover agreement, a move, withdrawal and a second proposal, a report under review, and
 * cases that end early.
 */
import { expect, test } from "vitest";
import { warrantyVisitReportSchema, warrantyVisitStoredMoveSchema } from "@/model/warranty/visitBodies";
import type { WarrantyVisit } from "@/warranty/warrantyVisit";
import { fits, freshDemo } from "../freshDemo";
import { VISITED_REPAIRS } from "./visitSample";
import { WARRANTY_REPAIRS } from "./warrantySample";

const demo = freshDemo();

/**
 * Signs in the three parties and returns their callers, plus a lookup of a request's id by title.
 * The lookup searches as the service and takes the first hit, so the title has to find at least
 * one request of that company.
 */
async function parties() {
  const service = await demo.signIn("dispatcher@service.example.com");
  const fleet = await demo.signIn("dispatcher@fleet.example.com");
  const factory = await demo.signIn("dispatcher@factory.example.com");
  const requestId = async ({ title }: { title: string }) => {
    const { items } = (await service(`/requests?search=${encodeURIComponent(title)}`)).content;
    return items[0].id as string;
  };
  return { service, fleet, factory, requestId };
}

test("a visit is agreed on, gets a crew from outside, and moves once all have said yes", async () => {
  const { service, fleet, factory, requestId } = await parties();
  const path = `/requests/${await requestId(VISITED_REPAIRS.valve)}/warranty-visit`;
  // A function and not a value, because each accepted write changes the version and the next write
  // needs the new one.
  const read = async (): Promise<WarrantyVisit> => (await service(path)).content.visit;
  const startsAt = "2030-03-04T07:00:00.000Z";
  await service(path, { body: { startsAt, work: "Замена распределителя", crewRequested: true } });
  // The fleet addresses the visit by its request's id, the factory by its claim's id, so both are
  // kept here.
  const { version, requestId: id, claimId } = await read();

  const assess = { decision: "ACCEPTED", text: "Принята для оценки на выезде", assessmentOnly: true };
  await factory(`/incoming-claims/${claimId}/decide`, { body: assess });
  const yes = { action: "APPROVE", allowCrew: true, note: "" };
  await fleet(`/fleet/warranty-visits/${id}/answer`, { body: { ...yes, version } });
  // Takes the version as an argument so that the same answer can be sent once with an old version
  // and once with the current one.
  const factoryAnswer = (stamp: string) =>
    factory(`/incoming-claims/${claimId}/warranty-visit/answer`, { body: { ...yes, version: stamp } });
  // The fleet's answer has already changed the visit, so the version read before it is refused.
  // The refusal stores nothing, and the factory can answer again below.
  expect((await factoryAnswer(version)).code).toBe("STALE_VERSION");
  await factoryAnswer((await read()).version);
  expect(await read()).toMatchObject({ crewAllowed: true, canCreateCrew: true, awaiting: [] });

  // Both approvals came with allowCrew, which is what opens this route.
  const { id: crewRequest } = (await service(`${path}/crew`, { method: "POST" })).content;
  const crew = await demo.signIn("owner@solo.example.com");
  const listing = { mode: "OFFERS", price: null, city: "Красноярск", offersHours: 24 };
  const listed = (await service(`/requests/${crewRequest}/listing`, { body: listing })).content;
  const offer = { price: 52_000, startAt: startsAt, durationHours: 6, comment: "" };
  await crew(`/exchange/listings/${listed.id}/offer`, { body: offer });
  const [{ id: offerId }] = (await service(`/requests/${crewRequest}/offers`)).content;
  await service(`/requests/${crewRequest}/offers/${offerId}/accept`, { method: "POST" });
  // The crew works on its own request, the contractor's side of the deal made by accepting the
  // offer. The crew-work path takes that id, not the id of the service's crew request.
  const { myOffer } = (await crew(`/exchange/listings/${listed.id}`)).content;
  const crewWork = `/requests/${myOffer.contractorRequest.id}/warranty-visit/crew-work`;
  const later = "2030-03-06T07:00:00.000Z";
  // With a crew request in place a move is only a proposal: from 4 to 6 March, it waits for the
  // fleet, the factory and the crew.
  const move = { action: "MOVE", startsAt: later, note: "Нет крана", version: (await read()).version };
  await service(`${path}/actions`, { body: move });
  expect((await factory("/warranty-visits/factory")).content).toMatchObject([{ canAnswerMove: true }]);
  // Builds the body anew for each party, as the answer before it has changed the version.
  const agrees = async () => ({ body: { decision: "APPROVE", version: (await read()).version } });
  await fleet(`/fleet/warranty-visits/${id}/move`, await agrees());
  // One of three has agreed, so the old start still holds. It holds after the second as well, and
  // gives way only to the crew's answer.
  expect((await read()).startsAt).toBe(startsAt);
  await factory(`/incoming-claims/${claimId}/warranty-visit/move`, await agrees());
  expect(await read()).toMatchObject({ startsAt, awaiting: ["CREW"] });
  await crew(crewWork, await agrees());
  const moved = await read();
  expect(moved.startsAt).toBe(later);
  expect(fits(warrantyVisitStoredMoveSchema, moved.move).status).toBe("APPROVED");
});

test("a fleet sees the visits of its machines; a withdrawn one can be proposed again", async () => {
  const { service, fleet, requestId } = await parties();
  const ids = (await fleet("/fleet/warranty-visits")).content.map((visit: WarrantyVisit) => visit.requestId);
  const bearing = await requestId(VISITED_REPAIRS.bearing);
  // Compares the whole list in its order, so a visit to another fleet's machine would fail here
  // too.
  expect(ids).toEqual([bearing, await requestId(WARRANTY_REPAIRS.travel)]);
  const path = `/requests/${bearing}/warranty-visit`;
  const { visit } = (await service(path)).content;
  await service(`${path}/actions`, { body: { action: "WITHDRAW", version: visit.version } });
  expect((await service(path)).content.canPropose).toBe(true);
  const again = { startsAt: "2030-03-04T07:00:00Z", work: "Замена подшипника", crewRequested: false };
  await service(path, { body: again });
  // Two attempts: the one withdrawn above, and one that the sample visit already carried.
  expect((await service(path)).content.visit.previousAttempts).toHaveLength(2);
});

test("the report of an outside crew waits for the service", async () => {
  const { service, requestId } = await parties();
  const { visit } = (await service(`/requests/${await requestId(WARRANTY_REPAIRS.travel)}/warranty-visit`))
    .content;
  expect(fits(warrantyVisitReportSchema, visit.report).photoIds).toHaveLength(3);
  expect(visit).toMatchObject({ canReviewReport: true, awaiting: ["SERVICE"] });
});

// The two endings come from different sides: the service cancels its request, or the factory
// rejects the claim. Neither goes through a route of the visit itself.
test.each(["cancelled", "refused"])("a visit whose case is %s asks nobody any more", async (end) => {
  const { service, fleet, factory, requestId } = await parties();
  const request = `/requests/${await requestId(VISITED_REPAIRS.valve)}`;
  const path = `${request}/warranty-visit`;
  const proposal = { startsAt: "2030-03-04T07:00:00Z", work: "Замена клапана", crewRequested: true };
  await service(path, { body: proposal });
  const { visit } = (await service(path)).content;
  expect(visit.awaiting).toEqual(["FLEET", "FACTORY"]);
  if (end === "cancelled") await service(`${request}/cancel`, { body: { cancelReason: "Машину продали" } });
  else {
    const body = { decision: "REJECTED", text: "Узел не наш, гарантии нет" };
    await factory(`/incoming-claims/${visit.claimId}/decide`, { body });
  }

  // After a refusal the service can still withdraw the visit; after cancelling its own request it
  // can't.
  const canWithdraw = end === "refused";
  const quiet = { awaiting: [], responseDueAt: null, canRequestCrew: false, canWithdraw };
  expect((await service(path)).content.visit).toMatchObject(quiet);
  // The factory's list holds just the visits that wait for its answer, so an ended case leaves it
  // empty.
  expect((await factory("/warranty-visits/factory")).content).toEqual([]);
  // Read before the case ended and still current, since neither ending changes the visit's
  // version. That is why the calls below get past the version check and fail with
  // INVALID_TRANSITION, not STALE_VERSION.
  const { version } = visit;
  const move = { action: "MOVE", startsAt: "2030-03-06T07:00:00Z", note: "Нет крана", version };
  expect((await service(`${path}/actions`, { body: move })).code).toBe("INVALID_TRANSITION");
  const yes = { action: "APPROVE", allowCrew: true, note: "", version };
  const answered = await fleet(`/fleet/warranty-visits/${visit.requestId}/answer`, { body: yes });
  expect(answered.code).toBe("INVALID_TRANSITION");
});
