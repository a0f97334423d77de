/*
 * Plays one visit through the demo's routes, from the first window to a change of engineer. Two
 * signed-in users take turns on the same request, and each step builds on the state that the one
 * before it left, so their order matters. Along the way the answers are checked against the
 * schemas of the stored field work.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import type { FleetFieldWork } from "@/fleet/fieldWork/queries";
import {
  pendingVisitRescheduleSchema,
  storedSiteReadinessSchema,
  visitRejectionsSchema,
  visitRescheduleHistorySchema,
} from "@/model/fleet/fieldVisits";
import { fits, freshDemo, type UserCalls } from "../freshDemo";

const demo = freshDemo();

/**
 * The parts of the answer that have a schema in the model; workOf holds every answer it reads
 * against them.
 */
const kept = z.object({
  pendingReschedule: pendingVisitRescheduleSchema.nullable(),
  rescheduleHistory: visitRescheduleHistorySchema,
  rescheduleRejections: visitRejectionsSchema,
  siteReadiness: storedSiteReadinessSchema.nullable(),
});

async function workOf(call: UserCalls, title: string): Promise<FleetFieldWork> {
  const { items } = (await call(`/requests?search=${encodeURIComponent(title)}`)).content;
  const { content } = await call(`/fleet/field-work/${items[0].id}`);
  fits(kept, content);
  return content;
}

/**
 * Takes hours from 10 on: a single digit would lack the leading zero that an ISO time needs.
 */
const window = (hour: number) => ({
  startsAt: `2027-03-01T${hour}:00:00.000Z`,
  endsAt: `2027-03-01T${hour + 2}:00:00.000Z`,
});

test("a window is agreed on, its move is refused, and a colleague gets the request with a window", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const engineer = await demo.signIn("engineer@fleet.example.com");
  const title = "Стук в заднем мосту";
  const id = (await dispatcher(`/requests?search=${encodeURIComponent(title)}`)).content.items[0].id;
  const put = async (call: UserCalls, path: string, body: object) => {
    // Read anew before each call, since every change gives the visit another version. The body is
    // spread after it, so a step can send a stale version on purpose.
    const previousVersion = (await workOf(call, title)).visit?.version ?? null;
    const answer = await call(`/fleet/field-work/${id}/visit${path}`, {
      method: "PUT",
      body: { previousVersion, ...body },
    });
    return answer.code ?? "done";
  };
  expect(await put(dispatcher, "", window(10))).toBe("done");
  // The version is current here, so the refusal comes from the dispatcher having proposed the
  // window himself.
  expect(await put(dispatcher, "/confirm", {})).toBe("FORBIDDEN");
  expect(await put(engineer, "/confirm", { previousVersion: window(10).startsAt })).toBe("STALE_VERSION");
  expect(await put(engineer, "/confirm", {})).toBe("done");
  const move = { ...window(14), reason: "Ждём колодки", delayCause: "PARTS" };
  expect(await put(dispatcher, "", move)).toBe("done");
  expect(await put(engineer, "/reject", { reason: "Занят", alternative: window(16) })).toBe("done");
  const work = await workOf(dispatcher, title);
  expect(work).toMatchObject({
    visit: window(10),
    pendingReschedule: null,
    rescheduleRejections: [{ reason: "Занят" }],
  });

  // A refused move leaves the agreed window in place but changes its version, so the assignment
  // takes the version from the work read after the refusal.
  const [{ backup }] = (await dispatcher(`/fleet/field-work/${id}/visit-options?backup=1`)).content;
  const visitWindow = { ...window(18), previousVersion: work.visit!.version };
  await dispatcher(`/requests/${id}/assign`, { body: { engineerId: backup.engineerId, visitWindow } });
  // The new engineer has agreed to nothing yet, hence the null.
  expect(await workOf(dispatcher, title)).toMatchObject({ visit: { ...window(18), confirmedAt: null } });
});
