/*
 * Pins the home's time and filter rules at their edges: hours of greeting, turns of a month,
 * deadlines around noon and midnight, and the quick filters. The expected results rest on dates
 * built from fixed local parts, so they hold in whatever time zone the tests run.
 */
import { expect, test } from "vitest";
import { completedThisMonth, deadlineGroups, greeting, quickFilter } from "./homeRules";

/**
 * Months count from 0, so 5 is June 2026. The ISO text is in UTC, but parsing it gives back the
 * same local moment.
 */
const local = (day: number, hour: number, minute = 0) => new Date(2026, 5, day, hour, minute).toISOString();

test.each([
  [4, 59, "Доброй ночи"],
  [5, 0, "Доброе утро"],
  [12, 0, "Добрый день"],
  [18, 0, "Добрый вечер"],
  [23, 0, "Доброй ночи"],
])("at %i:%i it greets with %s", (hour, minute, expected) => {
  expect(greeting(new Date(2026, 5, 10, hour, minute))).toBe(expected);
});

test("a month's last evening counts for that month, another year's same month does not", () => {
  // Years count too: June 2025 is month 2025 * 12 + 5 = 24305, June 2026 is 24317. The null stands
  // for a request not completed yet.
  const rows = [local(30, 23, 30), new Date(2025, 5, 10).toISOString(), null];
  const count = (date: Date) =>
    completedThisMonth(
      rows.map((completedAt) => ({ completedAt })),
      date,
    );
  expect(count(new Date(2026, 5, 1))).toBe(1);
  expect(count(new Date(2026, 6, 1))).toBe(0);
});

test("requests are grouped by the day on which they are due", () => {
  const due = [null, local(12, 0), local(10, 12, 1), local(11, 0), local(10, 11, 59), local(10, 23, 59)];
  // The index remembers the place in the input. The second null, at 6, shows that equal rows keep
  // their order.
  const rows = [...due, null].map((plannedAt, index) => ({ plannedAt, index }));
  // At 12:00 on the 10th, 11:59 is overdue while 12:01 and 23:59 are still today. Midnight itself
  // belongs to the day it begins: the 11th at 0:00 is tomorrow, the 12th at 0:00 is later.
  const groups = deadlineGroups(rows, new Date(2026, 5, 10, 12, 0));
  expect(groups.map(({ title, items }) => [title, items.map(({ index }) => index)])).toEqual([
    ["Просрочено", [4]],
    ["Сегодня", [2, 5]],
    ["Завтра", [3]],
    ["Позже", [1]],
    ["Без срока", [0, 6]],
  ]);
  expect(deadlineGroups([], new Date())).toEqual([]);
});

test("quick filters", () => {
  const row = {
    plannedAt: null,
    status: "DRAFT",
    type: "REPAIR",
    onExchange: false,
    contractorName: null,
  } as const;
  // Completed by the engineer still counts as overdue; the same date under CLOSED does not, since
  // that status is terminal.
  const past = { ...row, plannedAt: local(9, 12), status: "COMPLETED_BY_ENGINEER" } as const;
  const closed = { ...past, status: "CLOSED" } as const;
  const breakdown = { ...row, type: "BREAKDOWN", status: "ASSIGNED" } as const;
  const listed = { ...row, onExchange: true };
  const handedOn = { ...row, contractorName: "ООО «Ковш»" };
  const rows = [row, past, closed, breakdown, listed, handedOn];
  const now = new Date(2026, 5, 10);
  expect(quickFilter(rows, null, now)).toEqual(rows);
  expect(quickFilter(rows, "overdue", now)).toEqual([past]);
  expect(quickFilter(rows, "breakdown", now)).toEqual([breakdown]);
  // Each other row fails on one point at least: its status is not DRAFT, it is on the exchange, or
  // it has a contractor.
  expect(quickFilter(rows, "unassigned", now)).toEqual([row]);
});
