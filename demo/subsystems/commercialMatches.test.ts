/*
 * Follows one unclear machine from the service's attention list to the factory and back, through
 * the demo's routes. The service asks with a photo and a note, the factory answers, and the answer
 * shows up in both lists.
 */
import { expect, test } from "vitest";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a service asks the factory which machine it is, and gets its answer", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const factory = await demo.signIn("dispatcher@factory.example.com");
  const attention = async () => (await service("/commercial-warranty/attention")).content;
  const [{ requestId, issue, serialNumber }, other] = await attention();
  expect([issue, serialNumber, other.issue]).toEqual(["NO_SERIAL", null, "NO_MANUFACTURER"]);
  const path = `/commercial-warranty/attention/${requestId}`;
  const { staff, photoIds, canAskFactory } = (await service(path)).content;
  expect(canAskFactory).toBe(true);
  const step = { assigneeId: staff[0].id, photoId: photoIds[0], note: "Номер на табличке" };
  const ask = (version: string | null) =>
    service(path, { body: { action: "ASK_FACTORY", version, ...step } });
  await ask(null);
  // Null means that nobody has reviewed the request yet. The first call stored a review with a
  // version, so repeating null is now stale.
  expect((await ask(null)).code).toBe("STALE_VERSION");
  const asked = async () => (await factory("/commercial-warranty/factory-reviews")).content;
  // Each step makes a new version, so the factory answers with the one from its own list.
  const [{ version, hasPhoto }] = await asked();
  expect(hasPhoto).toBe(true);
  await factory(path, { body: { action: "ANSWER_FACTORY", version, note: "Машина наша" } });
  expect(await asked()).toMatchObject([{ answer: "Машина наша" }]);
  expect((await attention())[0].review).toMatchObject({ status: "FACTORY_REPLIED", answer: "Машина наша" });
});
