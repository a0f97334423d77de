/*
 * Checks that the fleet's reports agree with one another, lead to records that can be opened, and
 * keep to the month, period, machine or performer asked for.
 */
import { expect, test } from "vitest";
import type { BranchComparisonReport, FleetMonthReport } from "@/fleet/indicators/indicatorRecords";
import { last30Days } from "@/fleet/reportPeriod";
import { addMonths } from "@/model/time/months";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();
const thisMonth = new Date().toISOString().slice(0, 7);

test("a month's figures are those of its machines and requests", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  const read = async (name: string, month = thisMonth) =>
    (await call(`/fleet/${name}?month=${month}`)).content;
  const report: FleetMonthReport = await read("report");
  const comparison: BranchComparisonReport = await read("branch-comparison");
  const stood = report.downtime.reasons!.reduce((sum, { hours }) => sum + hours, 0);
  expect(stood).toBeGreaterThan(0);
  // Both reports add up the same stops, one by reason and one by branch. The comparison is
  // approximate because fractions summed in a different order can differ in their last digits.
  expect(comparison.branches.reduce((sum, { downtimeHours }) => sum + downtimeHours, 0)).toBeCloseTo(stood);
  const { equipment, request } = report.downtime.reasons![0]!.rows[0]!;
  expect((await call(`/equipment/${equipment.id}`)).status).toBe(200);
  expect((await call(`/requests/${request!.id}`)).status).toBe(200);
  // Stops are reported for the current and the previous month, so a month five back has to come
  // out empty.
  expect(await read("report", addMonths(thisMonth, -5))).toMatchObject({
    partial: false,
    downtime: { reasons: [] },
  });
});

test("reports on repairs keep to their period, and one performer's to his checks", async () => {
  const call = await demo.signIn("manager@fleet.example.com");
  const { from, to } = last30Days(new Date());
  const read = async (name: string, more = "") =>
    (await call(`/fleet/${name}?from=${from}&to=${to}${more}`)).content;
  const { branches, performers } = await read("repair-quality");
  expect(branches).toHaveLength(2);
  // The second performer is the contractor. Of his two sample checks, one was 12 days ago and one
  // 40, so a single branch remains within 30 days.
  expect((await read("repair-quality", `&performer=${performers[1].key}`)).branches).toHaveLength(1);
  const { equipmentId } = (await read("reliability")).branches[0].longest[0];
  // The stops themselves are part of the answer just when a machine is named.
  expect((await read("reliability", `&equipmentId=${equipmentId}`)).stops).toHaveLength(1);
  expect((await call(`/fleet/reliability?from=2020-01-01&to=2020-12-31`)).code).toBe("VALIDATION_ERROR");
});
