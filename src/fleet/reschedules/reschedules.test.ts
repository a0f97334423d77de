import { expect, test } from "vitest";
import type { FleetFieldWork } from "../fieldWork/queries";
import type { RescheduleQueueRow } from "./rescheduleQueries";
import { isWithdrawn } from "./rescheduleRules";
import { queueLines } from "./rescheduleTexts";

const proposal = { startsAt: "2027-03-02T02:00:00Z", endsAt: "2027-03-02T04:00:00Z", reason: "Ждём колодки" };
const row = {
  requestId: "r",
  number: "BL-7",
  title: "Тормоз",
  engineer: "Барсуков",
  currentStartsAt: "2027-03-01T02:00:00Z",
  currentEndsAt: "2027-03-01T04:00:00Z",
  replyDueAt: "2027-02-28T02:00:00Z",
  proposal,
} as RescheduleQueueRow;

test.each([
  ["Ждём ответа", {}],
  ["Ответ просрочен", { overdue: true }],
  ["Окно истекло", { overdue: true, expired: true }],
])("a move of which the list says: %s", (expected, state) => {
  expect(JSON.stringify(queueLines({ ...row, ...state }))).toContain(`Барсуков · ${expected} · до `);
});

// What became of a press without an answer: the engineer may have spoken first.
test.each<[string, Partial<FleetFieldWork>, boolean]>([
  ["was withdrawn", {}, true],
  ["still waits", { pendingReschedule: { ...proposal, proposedAt: "" } }, false],
  ["was agreed to", { visit: { startsAt: proposal.startsAt } as FleetFieldWork["visit"] }, false],
  [
    "was refused",
    {
      rescheduleRejections: [{ proposal: { ...proposal, proposedAt: "" }, reason: "Занят", rejectedAt: "" }],
    },
    false,
  ],
])("a proposal that %s", (_state, change, expected) => {
  const work = { visit: { startsAt: row.currentStartsAt }, pendingReschedule: null, ...change };
  expect(isWithdrawn(row, work as FleetFieldWork)).toBe(expected);
});
