/*
 * Plays a warranty case through from both sides of one demo, the service and the customer. The
 * first test walks conclusion, acceptance, work plan and date, then checks the stored shape, a
 * repeated step and another company's inbox. The second cancels the request and expects the delay
 * to disappear from both views.
 */
import { expect, test } from "vitest";
import { z } from "zod";
import {
  storedWarrantyConclusionHistorySchema,
  storedWarrantyConclusionSchema,
  storedWarrantyResponseSchema,
  storedWarrantyWorkPlanSchema,
} from "@/model/warranty/repeatBodies";
import type { RepeatWarrantyCase, WarrantyInboxItem } from "@/model/warranty/repeatRecords";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

/**
 * The customer's answer and the inbox item are both held to this schema, as they share these
 * fields.
 */
const caseSchema = z.object({
  response: storedWarrantyResponseSchema.nullable(),
  conclusion: storedWarrantyConclusionSchema.nullable(),
  conclusionHistory: storedWarrantyConclusionHistorySchema,
  workPlan: storedWarrantyWorkPlanSchema.nullable(),
});

test("a case goes between its two sides, each with the version it has read", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const inbox = async () => (await service("/requests/warranty-inbox")).content as WarrantyInboxItem[];
  const [first] = await inbox();
  const { id } = first!;
  const own = `/requests/${id}/repeat-warranty`;
  // Reads the version afresh before a write, because a successful step raises it and the next one
  // would be stale with the old number.
  const put = async (call: typeof service, path: string, body: object) => {
    const { version } = (await inbox())[0]!;
    return call(path, { method: "PUT", body, headers: { "If-Match": version } });
  };
  // The order is that of the case itself: ACCEPT needs a sent conclusion, and CONFIRM_DATE needs a
  // plan whose window starts at that time.
  const steps: [typeof service, string, object][] = [
    [
      service,
      `/requests/warranty-inbox/${id}/conclusion`,
      { action: "SEND", coveredWork: "Заменить гидромотор", paidWork: "", reason: "Заводской дефект" },
    ],
    [customer, `${own}/conclusion`, { action: "ACCEPT" }],
    [
      service,
      `/requests/warranty-inbox/${id}/work-plan`,
      {
        action: "PLAN",
        assigneeId: id,
        scheduledOn: "2027-01-11",
        tasks: ["Заменить гидромотор"],
        windows: [{ startsAt: "2027-01-11T08:00:00.000Z", endsAt: "2027-01-11T11:00:00.000Z" }],
      },
    ],
    [customer, `${own}/work-plan`, { action: "CONFIRM_DATE", startsAt: "2027-01-11T08:00:00.000Z" }],
  ];
  // One at a time, since a step builds on the one before.
  for (const [call, path, body] of steps) expect(await put(call, path, body)).toMatchObject({ status: 204 });

  const { content } = await customer(own);
  fits(caseSchema, content);
  fits(caseSchema, (await inbox())[0]);
  const { original, workPlan } = content as RepeatWarrantyCase;
  expect(original?.act).toBe(true);
  expect(workPlan?.booking?.startsAt).toBe("2027-01-11T08:00:00.000Z");
  // Sends the first step again with the first version. The conclusion is accepted by now, and the
  // step is checked before the version, hence INVALID_TRANSITION and not STALE_VERSION.
  const late = { method: "PUT", body: steps[0]![2], headers: { "If-Match": first!.version } };
  expect((await service(steps[0]![1], late)).code).toBe("INVALID_TRANSITION");
  // The inbox is filtered by the service on the case, so another company gets an empty list, not
  // an error.
  const others = await demo.signIn("dispatcher@factory.example.com");
  expect((await others("/requests/warranty-inbox")).content).toEqual([]);
});

test("the answer to a cancelled repeat is not overdue", async () => {
  const service = await demo.signIn("dispatcher@service.example.com");
  const customer = await demo.signIn("dispatcher@fleet.example.com");
  const late = async () => (await service("/requests/warranty-inbox?overdue=1")).content;
  // Relies on the sample case being overdue from the start.
  const [{ id }] = await late();
  await customer(`/requests/${id}/cancel`, { body: { cancelReason: "Машину продали" } });
  expect(await late()).toEqual([]);
  // The case itself stays readable after the cancellation; it just no longer counts as late.
  expect((await customer(`/requests/${id}/repeat-warranty`)).content.deadline.overdue).toBe(false);
});
