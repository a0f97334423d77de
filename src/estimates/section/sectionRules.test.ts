/*
 * Checks the rules behind the estimates section without rendering anything: who is offered which
 * form, how a sent estimate may be answered, and what typed texts become when a new version is
 * requested or an option is revised. Most cases lay a small change over a shared base object, so a
 * row shows just what matters to it. The casts to full types let those bases stay partial.
 */
import { describe, expect, test } from "vitest";
import type { CompanyMode, Role } from "@/model/company/companies";
import { type Estimate, estimateOptionRevisionSchema } from "../estimateRecords";
import {
  decisionsOn,
  type EstimateAccess,
  estimateAccess,
  newEstimateTitle,
  refreshBody,
  refreshForm,
  refreshLacks,
  revisionOf,
} from "./sectionRules";

/**
 * On its own this request has neither a contractor, nor an outside agreement, nor an expected
 * estimate, so it gives no access at all. The overlay is shallow: a row replaces whole top-level
 * fields.
 */
const request = { status: "IN_PROGRESS", contractor: null, agreement: null, assignedTo: null, source: null };
const outside = { agreement: { external: true } };
/**
 * This flag alone makes the viewing company the contractor, whatever its mode.
 */
const contractors = { source: { estimateExpected: true } };

// The manager may not compose but may see repair costs, so he gets the margin title. The engineer
// has neither right. The customer of a platform contractor has access but nothing to enter,
// because that contractor writes his own estimates.
test.each<[string, Role, CompanyMode, object, string | null]>([
  ["a contractor's dispatcher", "DISPATCHER", "SERVICE_CENTER", contractors, "Составить смету"],
  ["a contractor's manager", "MANAGER", "SERVICE_CENTER", contractors, "Рассчитать плановую маржу"],
  ["a contractor's engineer", "ENGINEER", "SERVICE_CENTER", contractors, null],
  ["the owner of a machine repaired outside", "DISPATCHER", "FLEET_OWNER", outside, "Внести смету"],
  ["the customer of a contractor", "DISPATCHER", "FLEET_OWNER", { contractor: {} }, null],
  ["after the works", "DISPATCHER", "FLEET_OWNER", { ...outside, status: "CLOSED" }, null],
])("%s is offered his form", (_who, role, companyMode, change, title) => {
  const access = estimateAccess({ ...request, ...change } as Parameters<typeof estimateAccess>[0], {
    role,
    companyMode,
  });
  // The assertion holds because every row is a deal for one of the two sides. A null title
  // therefore comes from missing rights or finished works, not from missing access.
  expect(newEstimateTitle(access!, [])).toBe(title);
});

test("without a deal there are no estimates", () => {
  const fleet = { role: "DISPATCHER", companyMode: "FLEET_OWNER" } as const;
  expect(estimateAccess(request as Parameters<typeof estimateAccess>[0], fleet)).toBeNull();
});

/**
 * The total equals the limit used in the first rows, so they pin the boundary: 100,000 is within
 * it and 100,000.01 is above.
 */
const sent = {
  status: "SENT",
  total: 100_000,
  option: null,
  external: false,
  refreshRequestedAt: null,
} as Estimate;
const asked = { refreshRequestedAt: "2026-03-01T00:00:00Z" };
const access = { mayDecide: true, isFinished: false, role: "DISPATCHER" } as EstimateAccess;

// Columns are the estimate's change, the change in rights, the limit, and the expected approval
// and mayAskAnew. A limit of null is a known answer, while undefined blocks a dispatcher's
// approval but not a manager's. A general request leaves approval open; notes to lines, or the
// estimate being an option, suspend it.
test.each([
  ["within the limit", {}, {}, 100_000, "OWN", true],
  ["above the limit", { total: 100_000.01 }, {}, 100_000, "ABOVE_LIMIT", true],
  ["before the limit is known", {}, {}, undefined, null, true],
  ["a manager needs no limit", {}, { role: "MANAGER" }, undefined, "OWN", true],
  ["expired", { expired: true }, {}, null, null, true],
  ["after the works", {}, { isFinished: true }, null, "OWN", false],
  ["a new version was asked for in general", asked, {}, null, "OWN", false],
  [
    "with notes to lines",
    { ...asked, refreshLineNotes: [{ lineIndex: 0, note: "Дорого" }] },
    {},
    null,
    null,
    false,
  ],
  ["an option that is being revised", { ...asked, option: {} }, {}, null, null, false],
  ["entered by the customer", { external: true }, {}, null, "OWN", false],
] as const)("%s", (_what, estimate, rights, limit, approval, mayAskAnew) => {
  const decisions = decisionsOn(
    { ...sent, ...estimate } as Estimate,
    { ...access, ...rights } as EstimateAccess,
    limit,
  );
  expect(decisions).toEqual({ approval, mayAskAnew });
});

const line = { kind: "WORK", name: "Сварка", hours: 1, rate: 100, total: 100 } as const;
const twoLines = { lines: [line, line] };

describe("a request for a new version", () => {
  // Without an option even an empty request is valid. An option needs a general note or a note to
  // some line. In the last row "да" has two characters where three are required, and that one
  // short line note blocks the whole body despite the long general note.
  test.each([
    [null, {}, { note: "", lineNotes: [] }],
    [{}, {}, null],
    [{}, { note: "Дорого" }, { note: "Дорого", lineNotes: [] }],
    [{}, { 1: " Дорого " }, { note: "", lineNotes: [{ lineIndex: 1, note: "Дорого" }] }],
    [null, { note: "Слишком дорого", 0: "да" }, null],
  ])("of the option %j with %j typed", (option, typed, body) => {
    const estimate = { ...twoLines, option } as Estimate;
    expect(refreshBody({ ...refreshForm(estimate), ...typed }, estimate)).toEqual(body);
  });

  test("names the note that is too short", () => {
    const estimate = { ...twoLines, option: {} } as Estimate;
    const lacks = (typed: object) => refreshLacks({ ...refreshForm(estimate), ...typed }, estimate);
    expect(lacks({ note: "да" }).filter(Boolean)).toEqual(["замечание (от 3 знаков)"]);
    expect(lacks({ 1: "да" }).filter(Boolean)).toEqual(["замечание к строке 2 (от 3 знаков)"]);
  });
});

// Spaces and a decimal comma are readable in a price. An empty validity means no end date and
// passes, but a single space is not empty, can't be read as a day and is refused. A warranty of
// "0" passes while a blank one doesn't.
test.each([
  [{}, true],
  [{ 0: "12 500,50" }, true],
  [{ 1: " " }, false],
  [{ validUntil: "01.02.2026" }, true],
  [{ validUntil: " " }, false],
  [{ warrantyMonths: "" }, false],
])("a revision with %j typed can be sent: %s", (change, sendable) => {
  const typed = { 0: "100", 1: "100", leadDays: "3", warrantyMonths: "0", validUntil: "", ...change };
  expect(estimateOptionRevisionSchema.safeParse(revisionOf(typed, twoLines)).success).toBe(sendable);
});
