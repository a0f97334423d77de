/*
 * Runs the claim body schemas on small changes to valid bodies and compares what comes out. The
 * outcome helper gives the parsed body when a schema accepts, and a list of "field: message" lines
 * when it refuses. The rows pin the limits, the defaults and the rules that tie one field to
 * another.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import {
  claimAnswerSchema,
  claimDecideSchema,
  claimDraftSchema,
  claimReplySchema,
  compensationSchema,
  ownerClaimsQuerySchema,
} from "./claimBodies";

const ID = "11111111-1111-4111-8111-111111111111";
const PART = { kind: "PART", description: "Насос" };

/**
 * Holds just the fields that have no default, so each row below adds or replaces only what it is
 * about.
 */
const draft = {
  manufacturerName: "Ладвик",
  ownerName: "ООО «Карьер»",
  description: "Насос воет и не держит давление",
  demand: "REPLACEMENT",
  photoIds: [],
};

// Text is trimmed before it is counted: "Насос не держит давл" has 20 characters and passes, one
// letter less is refused. An empty e-mail clears the field, while one of blanks is an error.
test.each([
  [{}, { manufacturerEmail: null, equipmentSerial: null, engineHours: null }],
  [{ manufacturerEmail: " Claims@Ladvik.EXAMPLE " }, { manufacturerEmail: "claims@ladvik.example" }],
  [{ manufacturerEmail: "" }, { manufacturerEmail: null }],
  [{ manufacturerEmail: "  " }, ["manufacturerEmail: Неверный e-mail"]],
  [{ description: " Насос не держит давл " }, { description: "Насос не держит давл" }],
  [{ description: " Насос не держит дав " }, ["description: Опишите отказ — не меньше 20 знаков"]],
  [{ photoIds: Array(13).fill(ID) }, ["photoIds: Не больше 12 фото"]],
  [{ demand: "ASSESSMENT" }, ["demand: Укажите требование"]],
  [{ demandAmount: 0 }, ["demandAmount: Сумма больше нуля"]],
  [{ commissionedAt: "2026-13-01" }, ["commissionedAt: Нет такой даты"]],
  [{ commissionedAt: "2026-02-30" }, ["commissionedAt: Нет такой даты"]],
  [{ commissionedAt: "03.10.2026" }, ["commissionedAt: Дата в формате 2026-10-03"]],
])("a draft with %j", (change, expected) => {
  const found = outcome(claimDraftSchema, { ...draft, ...change });
  // A list must match every refusal exactly. An object names only the fields of interest, so other
  // defaults may be there unmentioned.
  if (Array.isArray(expected)) expect(found).toEqual(expected);
  else expect(found).toMatchObject(expected);
});

// An omitted figure becomes null, but an empty text for the amount is refused rather than read as
// null.
test.each([
  [PART, { ...PART, hours: null, rate: null, amount: null }],
  [{ ...PART, kind: "MONEY" }, ["amount: Укажите сумму"]],
  [{ ...PART, kind: "LABOR", hours: 2 }, ["hours: Укажите часы и ставку"]],
  [{ ...PART, amount: "" }, ["amount: Больше нуля"]],
])("a compensation %j", (compensation, expected) => {
  expect(outcome(compensationSchema, compensation)).toEqual(expected);
});

/**
 * Accepted but without compensations, so it is not valid by itself: each use adds them or changes
 * the decision.
 */
const answer = { decision: "ACCEPTED", text: "Признан дефект", letterDate: "2026-10-03" };

test("the answer from a letter comes as texts of a form", () => {
  const form = { ...answer, compensations: JSON.stringify([PART]), partRequested: "true" };
  expect(outcome(claimAnswerSchema, form)).toMatchObject({ partRequested: true, compensations: [PART] });
  expect(outcome(claimAnswerSchema, { ...answer, decision: "REJECTED" })).toMatchObject({
    partRequested: false,
    compensations: [],
  });
  expect(outcome(claimAnswerSchema, { ...answer, compensations: "[]" })).toEqual([
    "compensations: Принятая рекламация — укажите компенсацию",
  ]);
  // Broken JSON has to come back as a refusal of the field, not as a thrown error; the wording
  // after the field name is left open.
  expect(outcome(claimAnswerSchema, { ...answer, compensations: "[" })).toEqual([
    expect.stringContaining("compensations: "),
  ]);
});

const NO_TEXT = "text: Укажите от 10 до 3000 знаков или выберите нужные данные";

// Null in the second place means that the decision is accepted. "Нет брака" has 9 characters, one
// too few, while an empty text passes once SERIAL is requested.
test.each([
  [{ decision: "INFO_REQUESTED", requestedItems: ["SERIAL"], text: "" }, null],
  [{ decision: "INFO_REQUESTED", text: "" }, [NO_TEXT]],
  [{ decision: "REJECTED", text: "Нет брака" }, [NO_TEXT]],
  [{ decision: "ACCEPTED" }, ["compensations: Принятая рекламация — укажите компенсацию"]],
  [{ decision: "ACCEPTED", assessmentOnly: true }, null],
  [
    { decision: "ACCEPTED", assessmentOnly: true, compensations: [PART] },
    ["assessmentOnly: Оценка выезда не включает компенсацию"],
  ],
  [
    { decision: "REJECTED", commercialRowId: "1" },
    ["commercialRowId: Строку можно указать в запросе данных"],
  ],
])("a recipient decides %j", (change, refused) => {
  expect(outcome(claimDecideSchema, { text: "Признан заводской дефект", ...change })).toEqual(
    refused ?? expect.objectContaining({ decision: change.decision }),
  );
});

// Only whole runs of digits are converted, so "42.5" and "-1" stay texts and fail as numbers.
test.each([
  ["0042", 42],
  [42, 42],
  ["42.5", null],
  ["-1", null],
])("the engine hours %j of an answer", (engineHours, expected) => {
  expect(outcome(claimReplySchema, { engineHours })).toEqual(
    expected === null ? [expect.stringContaining("engineHours")] : { text: "", engineHours: expected },
  );
});

test("the list of claims begins with those in work", () => {
  expect(outcome(ownerClaimsQuerySchema, { limit: "5" })).toEqual({ limit: 5, status: "OPEN" });
});
