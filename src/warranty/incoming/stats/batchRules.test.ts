/*
 * Pins down the Russian wording of a batch signal and its check, and the way from typed values to
 * a step and back to a check that shows it. One batch and one unfinished check are the base, and
 * each case changes a field or two of them.
 */
import { expect, test } from "vitest";
import { assignment, investigationLines, shows, signalLines } from "./batchRules";

const batch = {
  brand: "Горан",
  batch: "П-0426",
  unit: "Гидронасос",
  cases: 4,
  from: "2026-10-01T08:00:00.000Z",
  to: "2026-11-20T08:00:00.000Z",
};
const check = {
  assigneeId: "kim",
  assigneeName: "Ким В. А.",
  dueOn: "2026-12-01",
  overdue: false,
  finishedAt: null,
  cause: null,
  decision: null,
  canFinish: false,
};

test("a signal, and how its check goes", () => {
  // Cuts off the two heading lines, so index 0 is the period and index 1 the state of the check.
  const lines = (investigation: typeof check | null) =>
    investigationLines({ ...batch, key: "", investigation }).slice(2);
  expect(signalLines(batch)).toEqual([
    "Горан · П-0426",
    "Гидронасос · случаев 4",
    { text: "01.10.2026 – 20.11.2026", kind: "caption" },
  ]);
  const days = { text: "01.10.2026 — 20.11.2026", kind: "caption" };
  expect(lines(null)).toEqual([days]);
  expect(lines(check)).toMatchObject([
    days,
    { text: "Проверяется · Ким В. А. · срок 01.12.2026" },
    null,
    null,
  ]);
  expect(lines({ ...check, overdue: true })[1]).toEqual({
    text: "Просрочена · Ким В. А. · срок 01.12.2026",
    tone: "crit",
  });
});

// A time after the day makes the input as unusable as 31 February, which doesn't exist;
// `undefined` stands for no step at all.
test.each([
  ["1.3.2026", "2026-03-01"],
  ["31.02.2026", undefined],
  ["01.03.2026 10:00", undefined],
])("a check due on %s goes out as %s", (dueOn, sent) => {
  expect(assignment({ assigneeId: "kim", dueOn })).toEqual(
    sent ? { action: "ASSIGN", assigneeId: "kim", dueOn: sent } : null,
  );
});

test("an assignment shows also once the check is finished", () => {
  const step = { action: "ASSIGN", assigneeId: "kim", dueOn: "2026-12-01" } as const;
  expect(shows({ ...check, finishedAt: "2026-11-28T08:00:00.000Z" }, step)).toBe(true);
  expect(shows(check, { ...step, assigneeId: "gusev" })).toBe(false);
});
