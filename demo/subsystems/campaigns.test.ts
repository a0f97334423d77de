/*
 * Reports a result as a fleet and reads the totals as a factory. Both tests use one demo, so what
 * the first writes is still there for the second.
 */
import { expect, test } from "vitest";
import type { ServiceCampaign } from "@/model/fleet/campaigns";
import { newUuid } from "@/model/server/ids";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a result is taken once, and not over one that its author has not seen", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  // Fetches the list again on each call, so the revision and the stage are the current ones.
  const read = async () => {
    const [campaign]: ServiceCampaign[] = (await call("/service-campaigns")).content;
    const machine = campaign!.machines![0]!;
    return { ...machine, path: `/service-campaigns/${campaign!.id}/machines/${machine.id}/result` };
  };
  const { path, resultRevision: expectedRevision } = await read();
  const body = { outcome: "NEEDS_REPAIR", expectedRevision, submissionId: newUuid() };
  // The second delivery repeats the submission id, so it succeeds although the revision it expects
  // is already outdated.
  for (let delivery = 0; delivery < 2; delivery += 1)
    expect((await call(path, { method: "PUT", body })).status).toBe(204);
  // A new id makes this a separate submission, and now the outdated revision counts.
  const other = { ...body, submissionId: newUuid() };
  expect((await call(path, { method: "PUT", body: other })).code).toBe("STALE_VERSION");
  expect((await read()).stage).toBe("CONFIRM");
});

test("a factory reads the counts of its campaigns, and nobody's machines", async () => {
  const call = await demo.signIn("dispatcher@factory.example.com");
  const [campaign]: ServiceCampaign[] = (await call("/service-campaigns")).content;
  expect(campaign).toMatchObject({ results: { NEEDS_REPAIR: 1 }, stages: { CONFIRM: 1 } });
  expect(campaign?.machines).toBeUndefined();
});
