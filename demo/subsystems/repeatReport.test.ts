/*
 * Walks one repeat through assigning, completing, planning a check and recording its result over
 * the demo's routes, signed in as one dispatcher. Each step first reads the report again for the
 * task's current version, so the steps have to run one after another. At the end a step with an
 * outdated version must be refused.
 */
import { expect, test } from "vitest";
import type { RepeatReport } from "@/finance/repeats/repeatRecords";
import { freshDemo } from "../freshDemo";

const demo = freshDemo();

test("the review of a repeat goes on step by step, each with the version last read", async () => {
  const call = await demo.signIn("dispatcher@fleet.example.com");
  const report = async () => (await call("/requests/repeat-report?days=90")).content as RepeatReport;
  const [row] = (await report()).rows;
  const { id, previousId } = row!;
  const [person] = (await call("/requests/repeat-report/staff")).content;
  const step = async (body: object) => {
    // No task exists before the first step, so null is sent then; a step's own fields come last
    // and may override this version.
    const previousVersion = (await report()).rows[0]?.task?.version ?? null;
    const path = `/requests/repeat-report/${id}/task`;
    return call(path, { method: "PUT", body: { previousId, previousVersion, ...body } });
  };
  const plan = { dueOn: "2027-02-01", description: "Уводит ли машину" };
  const assigned = { action: "ASSIGN", assigneeId: person.id, ...plan };
  const steps = [
    assigned,
    { action: "COMPLETE", resolution: "Сменить поставщика" },
    { action: "PLAN_CHECK", ...plan, relatedNumber: row!.number },
    { action: "CHECK_RESULT", outcome: "EFFECTIVE", result: "Идёт прямо" },
  ];
  for (const body of steps) expect(await step(body)).toMatchObject({ status: 200 });
  expect((await report()).rows[0]?.task).toMatchObject({
    assigneeName: person.fullName,
    resolution: "Сменить поставщика",
    canCheck: false,
    verification: { outcome: "EFFECTIVE", related: { id } },
  });
  // The task has a version by now, so null no longer matches it.
  expect((await step({ ...assigned, previousVersion: null })).code).toBe("STALE_VERSION");
});
