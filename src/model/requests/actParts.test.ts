/*
 * Pins the limits of the offer scope and of act revision proposals and decisions, and how the
 * draft rows are put together.
 */
import { expect, test } from "vitest";
import {
  actRevisionDecisionSchema,
  actRevisionDraftRows,
  actRevisionProposalSchema,
  offerScopeSchema,
} from "./actParts";

// The 600 letters pass with a space on either side because trim runs before the length check.
test("a scope's texts are measured after trimming", () => {
  const scope = { diagnostics: "", travel: "", work: "", parts: "" };
  expect(offerScopeSchema.parse({})).toEqual(scope);
  expect(offerScopeSchema.parse({ work: ` ${"я".repeat(600)} ` }).work).toHaveLength(600);
  expect(offerScopeSchema.safeParse({ work: "я".repeat(601) }).success).toBe(false);
});

const KEYED = { reason: "Другой насос", revisionId: null, lines: [{ key: "a", after: 100.1 }] };
/**
 * Not valid by itself, since 5 stays 5. The last case below adds a line from 0 to 7, and one
 * changed line is enough.
 */
const LINES = { reason: "Другой насос", lines: [{ label: "Насос", before: 5, after: 5 }] };

// A body fails only when both forms of the union refuse it. The refused cases each change one
// field: 31 lines against 30, half a hundredth, 0.01 above the maximum, capitals where only
// lower-case hex fits, and a day that February lacks.
test.each([
  [KEYED, true],
  [{ ...KEYED, lines: Array(31).fill(KEYED.lines[0]) }, false],
  [{ ...KEYED, lines: [{ key: "a", after: 0.005 }] }, false],
  [{ ...KEYED, lines: [{ key: "a", after: 100_000_000.01 }] }, false],
  [{ ...KEYED, sourceVersion: "A".repeat(64) }, false],
  [{ ...KEYED, dueOn: "2026-02-30" }, false],
  [{ ...LINES, lines: [...LINES.lines, { label: "Выезд", before: 0, after: 7, added: true }] }, true],
])("proposal %#", (proposal, valid) => {
  expect(actRevisionProposalSchema.safeParse(proposal).success).toBe(valid);
});

// The keyed form fails on its structure, the line form only on its refinement, and the union must
// still pass on that one message.
test("a proposal changes something", () => {
  const { error } = actRevisionProposalSchema.safeParse(LINES);
  expect(error?.issues.map(({ message }) => message)).toEqual(["Измените сумму хотя бы одной строки"]);
});

// The note is measured after trimming, so the second refusal has 2 characters and the third the
// required 3.
test.each([
  [{ approve: true }, undefined],
  [{ approve: false }, "Укажите причину отказа"],
  [{ approve: false, note: "да " }, "Укажите причину отказа"],
  [{ approve: false, note: "нет" }, undefined],
])("decision %j", (decision, message) => {
  expect(actRevisionDecisionSchema.safeParse(decision).error?.issues[0]?.message).toBe(message);
});

// B keeps the act's 50 although the agreed positions say 70; only C, unknown to the act, is added.
test("rows that the act does not hold yet start at 0", () => {
  const row = (key: string, amount: number) => ({ key, label: key, amount });
  const basis = { rows: [row("A", 100), row("B", 50)], sourceChanges: [row("B", 70), row("C", 30)] };
  expect(actRevisionDraftRows(basis)).toEqual([row("A", 100), row("B", 50), row("C", 0)]);
  expect(actRevisionDraftRows(undefined)).toEqual([]);
});
