/*
 * Checks the bodies sent while a request is priced, diagnosed and decided on: which values fit,
 * which messages a refusal gives and how a diagnostic code is normalised.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { estimateActDecisionInputSchema, pricingSchema, requestDiagnosticsSchema } from "./reviewBodies";

const ID = "0b8f7c1e-52a4-4c0e-9f0b-6a1de1f2a001";

// The VAT rate must be a number from the permitted set, so both "20" and 18 fail. `remove` can
// only be true; a line that keeps its part leaves it out.
test.each<[object, boolean]>([
  [{ laborRate: null, vatRate: null, parts: [{ id: ID, remove: true }] }, true],
  [{ vatRate: 20, parts: [{ id: ID, unitPrice: null, source: "STOCK", lotId: null }] }, true],
  [{ vatRate: "20" }, false],
  [{ vatRate: 18 }, false],
  [{ parts: [{ id: ID, remove: false }] }, false],
  [{ parts: [{ unit: " " }] }, false],
])("pricing %j", (body, fits) => {
  expect(pricingSchema.safeParse(body).success).toBe(fits);
});

// All faults are reported in one pass, each under its path. The report is measured after trimming,
// so its 7 characters fall short of 20.
test("what pricing refuses is said", () => {
  const body = { engineerHours: 0, engineerReport: " коротко ", parts: [{ name: "", quantity: 0 }] };
  expect(outcome(pricingSchema, body)).toEqual([
    "engineerHours: Укажите нормо-часы",
    "engineerReport: Отчёт — не менее 20 символов",
    "parts.0.name: Укажите наименование",
    "parts.0.quantity: Количество должно быть больше нуля",
  ]);
});

// The length is checked before and after normalising: 21 signs pass the first limit, but their 84
// characters fail the second.
test.each<[string, unknown]>([
  [" spn 520 / fmi 3 ", "SPN520/FMI3"],
  [" ", null],
  // One sign whose normal form has four.
  ["㍿".repeat(21), ["code: До 80 символов"]],
  ["1".repeat(81), ["code: До 80 символов"]],
])("the diagnostic code %j", (code, expected) => {
  const result = outcome(requestDiagnosticsSchema, { failedUnit: " ", symptom: " Шум ", code });
  expect(result).toEqual(
    Array.isArray(expected) ? expected : { failedUnit: null, symptom: "Шум", code: expected },
  );
});

test("a decision names its row by 64 lower-case hexadecimal digits", () => {
  const fits = (key: string) =>
    estimateActDecisionInputSchema.safeParse({ key, decision: "RETURNED", comment: "Дорого" }).success;
  // The keys have 63, 64 and 64 digits; the last fails for its capital F.
  expect(["0af".repeat(21), `${"0af".repeat(21)}9`, `${"0af".repeat(21)}F`].map(fits)).toEqual([
    false,
    true,
    false,
  ]);
});
