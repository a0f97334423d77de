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

test("each side reads what it may do next", async () => {
  const dispatcher = await demo.signIn("dispatcher@fleet.example.com");
  const engineer = await demo.signIn("engineer@fleet.example.com");
  expect(await workOf(dispatcher, "Стук в заднем мосту")).toMatchObject({ visit: null, canPropose: true });
  expect(await workOf(engineer, "стояночный тормоз")).toMatchObject({ canUpdateJourney: true });
});
