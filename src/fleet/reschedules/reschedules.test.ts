/*
 * Checks which state of waiting the queue's caption names for a proposed move.
 */
import { expect, test } from "vitest";
import type { RescheduleQueueRow } from "./rescheduleQueries";
import { queueLines } from "./rescheduleTexts";

const proposal = { startsAt: "2027-03-02T02:00:00Z", endsAt: "2027-03-02T04:00:00Z", reason: "Ждём колодки" };
/**
 * The cast allows fields to be left out; absent flags are undefined and read as false, which gives
 * the plain waiting text.
 */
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

// The last case sets both flags to show that an expired window wins over a late answer.
test.each([
  ["Ждём ответа", {}],
  ["Ответ просрочен", { overdue: true }],
  ["Окно истекло", { overdue: true, expired: true }],
])("a move of which the list says: %s", (expected, state) => {
  expect(JSON.stringify(queueLines({ ...row, ...state }))).toContain(`Барсуков · ${expected} · до `);
});
