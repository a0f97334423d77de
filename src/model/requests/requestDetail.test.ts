/*
 * Checks which answers `requestDetailSchema` accepts as a request's card. One complete draft must
 * come back unchanged; the table then replaces a single top-level field of that draft at a time,
 * so a refusal can only come from the replaced value. Together the cases mark where the contract
 * is strict, where it tolerates new fields and where its limits lie.
 */
import { expect, test } from "vitest";
import { requestDetailSchema } from "./requestDetail";

const ID = "0b8f5a1e-6c1d-4f7a-9a53-1d2e3f405162";
const AT = "2026-05-01T10:00:00Z";
const USER = { id: ID, fullName: "Иванов Пётр" };
/**
 * The schema lets these fields be null but not absent, so the draft would be refused without them.
 * Fields such as `diagnostics` and `replacedUnits` are optional instead, and take no null, so they
 * stay out of this list.
 */
const NONE = Object.fromEntries(
  [
    ...["contractorName", "plannedAt", "passIssuedAt", "passReceived", "partsWait", "customerRating"],
    ...["repeatOf", "client", "assignedTo", "assignedAt", "assigneeSeenAt", "acceptedAt", "arrivedAt"],
    ...["completedAt", "closedAt", "cancelledAt", "cancelReason", "returnReason", "engineerReport"],
    ...["engineerHours", "corrected", "equipmentHoursAtWork", "claim", "failure", "customerSignature"],
    ...["laborRate", "vatRate", "reportedEngineHours", "plannedHours", "contactName", "contactPhone"],
    ...["agreement", "additionTerms", "externalAct", "externalPrice", "assignedBy", "declined", "act"],
    ...["listing", "contractor", "source"],
  ].map((field) => [field, null]),
);
const DRAFT = {
  ...NONE,
  id: ID,
  number: "26-0001",
  title: "Не запускается",
  status: "DRAFT",
  statusLabel: "Черновик",
  type: "REPAIR",
  priority: "NORMAL",
  onExchange: false,
  createdAt: AT,
  isOverdue: false,
  awaitingPrepayment: false,
  fromJournal: false,
  description: "",
  equipment: {
    id: ID,
    inventoryNumber: "12",
    manufacturer: "Komatsu",
    model: "PC200",
    kind: "Экскаватор",
    year: null,
    engineHours: 1200.5,
    serviceIntervalHours: 500,
    lastServiceHours: null,
  },
  site: { id: ID, name: "Карьер", address: null, pass: null },
  workTypes: [],
  createdBy: USER,
  parts: [],
  photos: [],
  additions: [],
  repairMedia: [],
  history: [],
  availableTransitions: ["ASSIGN", "CANCEL"],
  editable: true,
  updatedAt: AT,
};
/**
 * Has no `version`, `parts` or `controlSteps`: a work type on the request may omit them, but its
 * `latest` may not. Hence the same object passes by itself and fails as `latest`.
 */
const WORK_TYPE = { id: ID, name: "ТО-500", hours: 4, checklist: ["Масло"] };
const UNIT = { removed: "Насос", installed: "Насос" };
const WAIT = {
  stage: "ORDERED",
  quoteId: ID,
  quoteNumber: "З-1",
  deliveryKind: "SITE",
  receiverId: null,
  shipped: null,
  pickupBy: null,
  pickupAddress: null,
  paid: null,
  supplier: "Склад",
  expectedBy: "2026-02-30",
  overdue: false,
};

test("a draft is read whole", () => {
  expect(requestDetailSchema.parse(DRAFT)).toEqual(DRAFT);
});

// `diagnostics` is a plain object schema, which drops the unknown `later`; the request is a strict
// one, which refuses it.
test("diagnostics may grow, the request may not", () => {
  const diagnostics = { failedUnit: null, symptom: null, code: null, canEdit: true };
  const parsed = requestDetailSchema.parse({ ...DRAFT, diagnostics: { ...diagnostics, later: 1 } });
  expect(parsed.diagnostics).toEqual(diagnostics);
  expect(requestDetailSchema.safeParse({ ...DRAFT, later: 1 }).success).toBe(false);
});

// 2026-02-30 passes as `expectedBy`, while `plannedOn` refuses 2026-02-29 because 2026 is no leap
// year. The replaced units are one object repeated, so duplicates are allowed and only the count
// decides.
test.each([
  ["a work type of an old copy", { workTypes: [WORK_TYPE] }, true],
  ["a newer version without its parts", { workTypes: [{ ...WORK_TYPE, latest: WORK_TYPE }] }, false],
  ["an unknown field of a work type", { workTypes: [{ ...WORK_TYPE, later: 1 }] }, false],
  ["30 replaced units", { replacedUnits: Array(30).fill(UNIT) }, true],
  ["31 replaced units", { replacedUnits: Array(31).fill(UNIT) }, false],
  ["an expected day of which only the form counts", { partsWait: WAIT }, true],
  [
    "a planned day that does not exist",
    { partsWait: { ...WAIT, repairRisk: { plannedOn: "2026-02-29", parts: [] } } },
    false,
  ],
  ["half a point", { customerRating: { score: 4.5, comment: null, createdAt: AT } }, false],
  ["a nameless signature", { customerSignature: { signerName: "", path: "M1 1", signedAt: AT } }, false],
])("%s", (_, change, valid) => {
  expect(requestDetailSchema.safeParse({ ...DRAFT, ...change }).success).toBe(valid);
});
