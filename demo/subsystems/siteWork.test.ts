/*
 * Takes one site obstacle through its whole life over the API of a fresh demo world, acting in
 * turn as dispatcher and engineer, and tries the forbidden steps on the way.
 */
import { expect, test } from "vitest";
import type { FleetFieldWork } from "@/fleet/fieldWork/queries";
import { storedSiteReadinessSchema } from "@/model/fleet/fieldVisits";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();

test("an obstacle is reported, given to somebody, removed, and the site confirmed again", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const engineer = await demo.signIn("engineer@fleet.example.com");
  const { items } = (await dispatcher(`/requests?search=${encodeURIComponent("стояночный тормоз")}`)).content;
  const path = `/fleet/field-work/${items[0].id}`;
  const read = async (call: UserCalls) => (await call(path)).content as FleetFieldWork;
  const put = async (call: UserCalls, step: string, body: object) => {
    // Reads the current version before each step, so the version check passes and a refusal comes
    // from the rule under test.
    const { visit } = await read(call);
    const answer = await call(`${path}/${step}`, {
      method: "PUT",
      body: { ...body, previousVersion: visit!.version },
    });
    // Only a refused call carries a code, so "done" stands for success.
    return answer.code ?? "done";
  };
  const ready = { status: "READY", note: "" };
  expect(await put(dispatcher, "site-readiness", { status: "BLOCKED", note: "Нет площадки" })).toBe("done");
  const { obstacleAssignees = [] } = await read(dispatcher);
  const assigneeId = obstacleAssignees.find(({ fullName }) => fullName.startsWith("Барсуков"))!.id;
  const assigned = { action: "ASSIGN", assigneeId, dueAt: "2027-03-01T10:00:00Z" };
  expect(await put(dispatcher, "site-obstacle", assigned)).toBe("done");
  // The task has been given but not reported yet, so the site cannot be confirmed.
  expect(await put(dispatcher, "site-readiness", ready)).toBe("INVALID_TRANSITION");
  // The same report fails for the dispatcher and passes for the engineer, because the task is the
  // engineer's.
  expect(await put(dispatcher, "site-obstacle", { action: "REPORT", result: "Убрали" })).toBe("FORBIDDEN");
  expect(await put(engineer, "site-obstacle", { action: "REPORT", result: "Убрали породу" })).toBe("done");
  expect(await put(dispatcher, "site-readiness", ready)).toBe("done");
  // The obstacle is still the first note, although the confirmation has replaced the note itself.
  const site = fits(storedSiteReadinessSchema, (await read(dispatcher)).siteReadiness);
  expect(site).toMatchObject({
    status: "READY",
    task: { obstacle: "Нет площадки", confirmedAt: expect.any(String) },
  });
});
