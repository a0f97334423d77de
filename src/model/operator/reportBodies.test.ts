/*
 * Runs the breakdown report and repair check schemas on sample bodies. Form text has to come out
 * as typed values, a bad field has to be reported under its own path, and absent answers are told
 * apart from an empty list.
 */
import { expect, it } from "vitest";
import { operatorReportSchema, repairCheckInputSchema } from "./reportBodies";

const equipmentId = "6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";
const answer = { id: "leak", passed: false };

it("reads a breakdown report as a form carries it", () => {
  const checkAnswers = JSON.stringify([answer, answer]);
  const form = { equipmentId, description: " Течёт ", machineDown: "true", checkAnswers };
  expect(operatorReportSchema.parse(form)).toEqual({
    equipmentId,
    description: "Течёт",
    machineDown: true,
    checkAnswers: [answer, answer],
  });
  // Left out, the flag falls back to false.
  expect(operatorReportSchema.parse({ equipmentId, description: "Течёт" }).machineDown).toBe(false);
});

// " Стук " fails because it is trimmed to four letters before the minimum of five applies. Nine
// answers exceed the limit of eight, and the extra "note" is reported at the answer that holds it.
it.each([
  ["equipmentId", { equipmentId: "" }],
  ["description", { description: " Стук " }],
  ["description", { description: "а".repeat(2001) }],
  ["machineDown", { machineDown: "yes" }],
  ["checkAnswers", { checkAnswers: "[" }],
  ["checkAnswers", { checkAnswers: [] }],
  ["checkAnswers", { checkAnswers: Array(9).fill(answer) }],
  ["checkAnswers.0", { checkAnswers: [{ ...answer, note: "" }] }],
])("refuses a wrong %s: %o", (field, wrong) => {
  const report = { equipmentId, description: "Течёт", ...wrong };
  const issues = operatorReportSchema.safeParse(report).error?.issues ?? [];
  // Comparing the whole list also proves that the wrong field raises no second issue.
  expect(issues.map(({ path }) => path.join("."))).toEqual([field]);
});

it("a check without steps is confirmed without answers, never with an empty list", () => {
  expect(repairCheckInputSchema.parse(undefined)).toEqual({});
  expect(repairCheckInputSchema.safeParse({ answers: [] }).success).toBe(false);
});
