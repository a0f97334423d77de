/*
 * Pins the pure rules of the failed unit's review with fixed dates and hand-built inspections, so
 * no clock is read. The tables vary one inspection from a matching serial number to a published
 * examination, and the expected step or queue state moves along with it.
 */
import { expect, test } from "vitest";
import {
  addWorkingDays,
  shipmentExpertiseState,
  shipmentReturnText,
  shipmentReviewAction,
} from "./unitRules";

// 2 October 2026 is a Friday, so five working days skip one weekend and end on Friday the 9th. A
// start on Saturday or Sunday counts from Monday.
test.each([
  ["2026-10-02T09:00:00Z", 5, "2026-10-09"],
  ["2026-10-03T09:00:00Z", 1, "2026-10-05"],
  ["2026-10-01T09:00:00Z", 5, "2026-10-08"],
  ["2026-10-04T09:00:00Z", 5, "2026-10-09"],
  // Already Saturday in Moscow.
  ["2026-10-02T21:30:00Z", 0, "2026-10-03"],
])("%s and %i working days end on %s", (start, days, end) => {
  // Moscow is UTC+3, so the day's last millisecond there is 20:59:59.999Z.
  expect(addWorkingDays(start, days, "Europe/Moscow").toISOString()).toBe(`${end}T20:59:59.999Z`);
});

test("a stage of the return with its day", () => {
  const progress = { stage: "RECEIVE", dueOn: "2026-10-14", overdue: true } as const;
  expect(shipmentReturnText(progress)).toBe("В пути · ждём сервис · Просрочено с 14.10.2026");
  expect(shipmentReturnText({ ...progress, dueOn: null })).toBe("В пути · ждём сервис");
});

const at = "2026-10-03T10:00:00.000Z";
const given = { assigneeId: "kim", assigneeName: "Ким", dueOn: "2026-10-10" };
const response = { text: "Номер перебит", at, eventId: "e" };
const resolved = (accepted: boolean) => ({ mismatch: true, resolution: { accepted, text: "", at } });

// An accepted mismatch goes on like a match, a rejected one leaves neither side a step. Only the
// assigned expert, here "kim", gets PUBLISH.
test.each([
  [{}, "ASSIGN", null],
  [{ mismatch: true }, null, "REPLY"],
  [{ mismatch: true, response }, "RESOLVE", null],
  [resolved(true), "ASSIGN", null],
  [resolved(false), null, null],
  [{ expertise: given }, "PUBLISH", null],
  [{ expertise: { ...given, assigneeId: "nosov" } }, null, null],
  [{ expertise: { ...given, publishedAt: at } }, null, null],
])("after %j the factory's step is %s, the sender's %s", (change, factory, sender) => {
  const inspection = { mismatch: false, ...change };
  expect(shipmentReviewAction(inspection, true, true, "kim")).toBe(factory);
  expect(shipmentReviewAction(inspection, false, true)).toBe(sender);
  expect(shipmentReviewAction(inspection, true, false, "kim")).toBeNull();
});

// Today is the 3rd and "soon" runs to the 5th, both included: due on the 3rd is SOON, on the 2nd
// OVERDUE, on the 10th ASSIGNED.
test.each([
  [{}, "UNASSIGNED"],
  [{ mismatch: true }, null],
  [resolved(true), "UNASSIGNED"],
  [{ expertise: given }, "ASSIGNED"],
  [{ expertise: { ...given, dueOn: "2026-10-03" } }, "SOON"],
  [{ expertise: { ...given, dueOn: "2026-10-02" } }, "OVERDUE"],
  [{ expertise: { ...given, publishedAt: at } }, null],
])("an examination with %j is %s", (change, state) => {
  expect(shipmentExpertiseState({ mismatch: false, ...change }, "2026-10-03", "2026-10-05")).toBe(state);
});
