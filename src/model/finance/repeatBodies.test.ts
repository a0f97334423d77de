/*
 * Checks which steps of a repeat repair's task are accepted, and the default period of the report.
 * Valid bodies are built from a shared base, and the cases spread them and change one field, so a
 * refusal can be traced to that field.
 */
import { expect, test } from "vitest";
import { repairRepeatReportQuerySchema, repairRepeatTaskInputSchema } from "./repeatBodies";

const id = "3f0c1d4e-5b6a-4c7d-8e9f-0a1b2c3d4e5f";
const step = { previousId: id, previousVersion: "2026-06-10T08:00:00.000Z" };
const assign = { ...step, action: "ASSIGN", assigneeId: id, dueOn: "2026-07-01", description: "Почему?" };
const plan = { ...step, action: "PLAN_CHECK", dueOn: "2026-07-01", description: "Люфт" };
const complete = { ...step, action: "COMPLETE", resolution: "Сменили поставщика" };
const result = { ...step, action: "CHECK_RESULT", outcome: "EFFECTIVE", result: "Течи нет" };

// Only ASSIGN may have a null previousVersion. " да " is trimmed to two characters, one short of
// the minimum, and dueOn is refused in COMPLETE because its object is strict.
test.each<[object, boolean]>([
  [{ ...assign, previousVersion: null }, true],
  [{ ...assign, dueOn: "2026-02-31" }, false],
  [{ ...assign, description: " да " }, false],
  [complete, true],
  [{ ...complete, previousVersion: null }, false],
  [{ ...complete, dueOn: "2026-07-01" }, false],
  [plan, true],
  [{ ...plan, relatedNumber: "1".repeat(61) }, false],
  [result, true],
  [{ ...result, outcome: "FAILED" }, false],
])("%j is taken: %s", (body, isTaken) => {
  expect(repairRepeatTaskInputSchema.safeParse(body).success).toBe(isTaken);
});

test("the report covers 90 days unless another of its periods is named", () => {
  expect(repairRepeatReportQuerySchema.parse({})).toEqual({ days: "90" });
  // 60 lies within the span of the periods but isn't one of them.
  expect(repairRepeatReportQuerySchema.safeParse({ days: "60" }).success).toBe(false);
});
