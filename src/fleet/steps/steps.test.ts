/*
 * Checks what is sent for the typed texts, when a colleague's change stands in the way of sending,
 * and which lines a history record gives. The cases for one function share a table, and each row
 * states only what differs from a common base. The expected clock times are three hours ahead of
 * UTC, so they hold only while the display zone has that offset.
 */
import { expect, test } from "vitest";
import type { FleetFollowUpInput } from "@/model/fleet/dispatchBodies";
import type { FleetAttentionItem } from "../attentionRules";
import { taskHistoryLines } from "./historyTexts";
import { firstStepTexts, isMoved, isReplaced, stepBody } from "./stepForm";
import type { FleetTaskHistoryEntry } from "./stepRecords";

/**
 * The one person who can be chosen, which is why "petr" gives no body.
 */
const staff = [{ id: "olga", fullName: "Ольга" }];
/**
 * The form shows this time as 14:30, without its 40 seconds. A body rebuilt from that text would
 * say 11:30:00, so the unchanged case proves that the stored time is sent instead.
 */
const followUp = {
  assigneeId: "olga",
  assigneeName: "Ольга",
  dueAt: "2026-12-24T11:30:40Z",
  doneAt: null,
  overdue: false,
} satisfies FleetAttentionItem["followUp"];

// Each row: a name, whether the event already has a step, what is typed, and the body without its
// assigneeId, or null when nothing may be sent.
test.each<[string, boolean, Record<string, string>, object | null]>([
  [
    "a new step",
    false,
    { assigneeId: "olga", due: "2026-12-24 14:30" },
    { dueAt: "2026-12-24T11:30:00.000Z" },
  ],
  ["a day that does not exist", false, { assigneeId: "olga", due: "2026-02-30 14:30" }, null],
  ["an hour of one digit", false, { assigneeId: "olga", due: "2026-12-24 9:30" }, null],
  ["the hour 24", false, { assigneeId: "olga", due: "2026-12-24 24:00" }, null],
  ["nobody responsible", false, { due: "2026-12-24 14:30" }, null],
  ["somebody who is not on the list", false, { assigneeId: "petr", due: "2026-12-24 14:30" }, null],
  ["an unchanged time goes out as it was", true, { category: "PARTS" }, { dueAt: followUp.dueAt }],
  ["another time without a reason", true, { due: "2026-12-25 14:30" }, null],
  [
    "another time",
    true,
    { due: "2026-12-25 14:30", category: "PARTS", reason: " ждём рукав " },
    { dueAt: "2026-12-25T11:30:00.000Z", reasonCategory: "PARTS", reason: "ждём рукав" },
  ],
])("the next step: %s", (_what, isSet, typed, body) => {
  const step = isSet ? followUp : null;
  // A field that a row leaves out keeps the text the form opens with: "olga" when there is a step,
  // an empty assignee when there is none.
  const sent = stepBody({ ...firstStepTexts(step), ...typed }, step, staff);
  expect(sent).toEqual(body && { assigneeId: "olga", ...body });
});

test("shows the time in the company's zone, and a step without one has not moved", () => {
  expect(firstStepTexts(followUp).due).toBe("2026-12-24 14:30");
  // "2026" is no time at all, yet without an earlier step nothing can have moved.
  expect([isMoved("2026-12-24 14:30", followUp), isMoved("2026", null)]).toEqual([false, false]);
});

const later = "2026-12-25T11:30:00Z";
/**
 * Differs from followUp only in the person, so "petr" is the wanted value and "ivan" is neither
 * the old nor the wanted one.
 */
const toPetr = { assigneeId: "petr", dueAt: followUp.dueAt };
type Step = Partial<NonNullable<FleetAttentionItem["followUp"]>>;
// Each row: what the colleague changed, whether the screen showed a step, the changes, what is
// about to be sent, and whether that counts as replaced. Sending done wants the shown person and
// time kept, so another person counts there too.
test.each<[string, boolean, Step | null, FleetFollowUpInput, boolean]>([
  ["nothing", true, {}, toPetr, false],
  ["only its name and whether it is late", true, { assigneeName: "О. Н.", overdue: true }, toPetr, false],
  ["the time as it is written", true, { dueAt: "2026-12-24T14:30:40+03:00" }, toPetr, false],
  ["the time", true, { dueAt: later }, toPetr, true],
  ["the time, to the one that is sent", true, { dueAt: later }, { ...toPetr, dueAt: later }, false],
  ["the person", true, { assigneeId: "ivan" }, toPetr, true],
  ["the person, of a step that is called done", true, { assigneeId: "ivan" }, { done: true }, true],
  ["that it is done", true, { doneAt: later }, toPetr, true],
  ["that it is done, as is sent", true, { doneAt: later }, { done: true }, false],
  ["that there is a step at all", false, {}, toPetr, true],
  ["nothing, and there is no step", false, null, toPetr, false],
])("a colleague has changed %s", (_what, isSet, change, sent, is) => {
  // An empty change means the step as it was; null means there is no step now.
  expect(isReplaced(change && { ...followUp, ...change }, isSet ? followUp : null, sent)).toBe(is);
});

/**
 * The same person with the time moved by a day; the missing actor is shown as "Система".
 */
const entry: FleetTaskHistoryEntry = {
  id: "1",
  action: "UPDATED",
  kind: "DOWNTIME",
  at: "2026-12-24T09:00:00Z",
  actorName: null,
  assigneeName: "Ольга",
  previousAssigneeName: "Ольга",
  dueAt: "2026-12-25T09:00:00Z",
  previousDueAt: "2026-12-24T09:00:00Z",
  reasonCategory: "PARTS",
  reason: null,
};
test.each<[string, Partial<FleetTaskHistoryEntry>, unknown[]]>([
  [
    "only the time",
    {},
    ["Ольга · срок 24.12.2026, 12:00 → 25.12.2026, 12:00", "Причина переноса — Запчасти"],
  ],
  [
    "only the person",
    { previousDueAt: entry.dueAt, assigneeName: null, reasonCategory: null },
    ["Ольга → Ответственный не указан · срок 25.12.2026, 12:00"],
  ],
])("a change of %s", (_what, change, lines) => {
  // Lines come as plain strings or objects, and a missing reason leaves a falsy item, which the
  // empty array drops.
  const texts = taskHistoryLines({ ...entry, ...change }).flatMap((line) =>
    line && typeof line === "object" ? line.text : line || [],
  );
  expect(texts).toEqual(["Изменён шаг · Машина стоит", "24.12.2026, 12:00 · Система", ...lines]);
});
