/*
 * Checks through a signed-in dispatcher that the cost rows add up to the reported total and that
 * the load covers the whole month, then that an engineer is refused the load.
 */
import { expect, test } from "vitest";
import type { FleetCostReport } from "@/fleet/costs/costRecords";
import type { ShiftLoadMonth } from "@/fleet/load/loadRecords";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("a fleet's costs add up, and its machines have worked", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  const costs: FleetCostReport = (await call("/fleet-costs?months=3")).content;
  expect(costs.totals.total).toBe(costs.rows.reduce((sum, { total }) => sum + total, 0));
  const load: ShiftLoadMonth = (await call("/shifts/load?month=2026-02")).content;
  // February 2026 has 28 days, and days lists future ones too.
  expect(load.days).toHaveLength(28);
  expect(load.machines[0]!.shiftDays).toBeGreaterThan(0);
  const engineer = await demo.signIn("engineer@fleet.example.com");
  expect((await engineer("/shifts/load?month=2026-02")).code).toBe("FORBIDDEN");
});
