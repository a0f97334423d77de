/*
 * Runs the planner on small days of two engineers and checks whom each request goes to and why.
 * Anna comes first in the default candidates, so Boris gets work only when she lacks the hours or
 * isn't a candidate.
 */
import { expect, test } from "vitest";
import { autoPlan, type PlanRequest, slotKey } from "./autoPlan";

const day = "2026-10-20";
const anna = { userId: "a", fullName: "Анна", absent: false };
const boris = { userId: "b", fullName: "Борис", absent: false };

/**
 * Without planned hours a request counts as 2 hours, as the last test shows. Equal priority and
 * time leave the number to decide the order.
 */
function request(number: string, changes: Partial<PlanRequest>): PlanRequest {
  return {
    requestId: number,
    number,
    title: "",
    plannedAt: "2026-10-20T07:00:00Z",
    plannedHours: null,
    priority: "NORMAL",
    day,
    candidates: [anna, boris],
    ...changes,
  };
}

test("fills the days in order of preference and lets the first one overflow", () => {
  const slots = new Map([[slotKey("a", day), { busy: 5.4, capacity: 8 }]]);
  // Boris takes 3 hours for "1". Anna goes from 5.4 to 8 with "3", so "4" goes to Boris and fills
  // him to 8 as well. Now nobody has room, and the first candidate overflows: Anna reaches 15 with
  // "5" and 17 with "2". The last is planned earliest but has the lowest priority.
  const choices = autoPlan(
    [
      request("5", { plannedHours: 7 }),
      request("4", { plannedHours: 5 }),
      // Exactly what Anna has left, though 8 − 5.4 is less than 2.6 in floating point.
      request("3", { plannedHours: 2.6 }),
      request("2", { priority: "LOW", plannedAt: "2026-10-20T01:00:00Z" }),
      request("1", { priority: "CRITICAL", plannedHours: 3, candidates: [boris] }),
    ],
    slots,
  );
  expect(choices.map(({ number, userId, reason }) => [number, userId, reason])).toEqual([
    ["1", "b", "Свободно 8 из 8 ч на 20.10"],
    ["3", "a", "Свободно 2,6 из 8 ч на 20.10"],
    ["4", "b", "Свободно 5 из 8 ч на 20.10"],
    ["5", "a", "перегруз: на 20.10 будет 15 из 8 ч"],
    ["2", "a", "перегруз: на 20.10 будет 17 из 8 ч"],
  ]);
  // The planner must count on its own copy of the slots.
  expect(slots).toEqual(new Map([[slotKey("a", day), { busy: 5.4, capacity: 8 }]]));
});

test.each([
  ["некого — нет инженеров", []],
  ["некого — все в отпуске", [{ ...anna, absent: true }]],
  ["некого — у всех выходной", [anna, { ...boris, absent: true }]],
])("%s", (reason, candidates) => {
  // No capacity means a day off for Anna. In the third case she is present but not working, so the
  // reason can't be that all are away.
  const slots = new Map([[slotKey("a", day), { busy: 0, capacity: 0 }]]);
  expect(autoPlan([request("1", { candidates })], slots)).toMatchObject([
    { userId: null, fullName: null, reason, overload: false, hours: 2 },
  ]);
});
