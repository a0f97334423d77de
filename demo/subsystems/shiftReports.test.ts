/*
 * Reads the fleet's shifts against their schemas, then takes one machine through a downtime:
 * opened by the office, reported by the operator, closed with its cost.
 */
import { expect, test } from "vitest";
import { formOf } from "@/core/formOf";
import { shiftListSchema, shiftReportSchema } from "@/model/operator/shiftReports";
import { fits, freshDemo } from "../freshDemo";

const demo = freshDemo();

test("the office reads the week's shifts, and how long each machine has stood", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  const { items, totals } = fits(shiftListSchema, (await call("/shifts")).content);
  expect(totals.shifts).toBe(items.length);
  const [{ id, equipment } = items[0]!] = items;
  fits(shiftReportSchema, (await call(`/shifts/${id}`)).content);

  const reason = "Течь гидравлики";
  const stop = { body: { category: "PARTS", reason } };
  expect((await call(`/equipment/${equipment.id}/downtime`, stop)).status).toBe(204);
  // A machine has one open downtime at a time, so the same call is refused.
  expect((await call(`/equipment/${equipment.id}/downtime`, stop)).code).toBe("INVALID_TRANSITION");
  const [open] = (await call(`/equipment/${equipment.id}/downtimes`)).content;
  // A stop that has just begun already counts as one day.
  expect(open).toMatchObject({ reason, days: 1, endedAt: null });
  const operator = await demo.signIn("operator@fleet.example.com");
  const report = { equipmentId: equipment.id, description: reason, machineDown: "true" };
  await operator("/operator/reports", { body: await formOf(report) });
  const closed = await call(`/downtimes/${open.id}/close`, { body: {} });
  expect(closed.content).toMatchObject({ days: 1, cost: 48_000 });
  // The operator reported the machine as down, yet the intake reads false once the downtime is
  // closed.
  expect((await call("/intakes")).content[0]).toMatchObject({ status: "NEW", machineDown: false });
});
