/*
 * Checks the two report queries by what they refuse, and the cutting off of the idle weeks before
 * a pilot's start. Refusals are compared as a full list, so a query that breaks one rule must not
 * set off a second.
 */
import { expect, test } from "vitest";
import { pilotMonthQuerySchema, pilotWeekQuerySchema, pilotWeeksSinceStart } from "./pilots";

// Both end days count: 1 October to 31 December is 31 + 30 + 31 = 92 days, the longest allowed,
// and 1 January makes it 93. 30 February has the right shape but is no date.
test.each<[object, string[]]>([
  [{}, []],
  [{ whole: "1" }, []],
  [{ from: "2026-10-01" }, []],
  [{ from: "2026-10-01", to: "2026-12-31" }, []],
  [{ from: "2026-10-01", to: "2027-01-01" }, ["to: Период — не длиннее 92 дней"]],
  [{ from: "2026-10-02", to: "2026-10-01" }, ["to: Начало периода позже его окончания"]],
  [{ to: "2026-10-01" }, ["from: Укажите начало периода"]],
  [{ from: "2026-02-30" }, ["from: Дата в формате ГГГГ-ММ-ДД"]],
  [{ whole: "1", from: "2026-10-01" }, ["whole: Весь пилот — без дат"]],
])("a report by weeks for %o", (query, refusals) => {
  const { error } = pilotWeekQuerySchema.safeParse(query);
  expect((error?.issues ?? []).map(({ path, message }) => `${path}: ${message}`)).toEqual(refusals);
});

test("other texts ask for no whole pilot, and no month is the thirteenth", () => {
  expect(pilotWeekQuerySchema.safeParse({ whole: "true" }).success).toBe(false);
  expect(pilotMonthQuerySchema.safeParse({ month: "2026-13" }).error?.issues[0]?.message).toBe(
    "Месяц в формате ГГГГ-ММ",
  );
  expect(pilotMonthQuerySchema.safeParse({ month: "2026-09" }).success).toBe(true);
});

test("a pilot's weeks begin with the first in which something happened", () => {
  const idle = { totalUsers: 0, created: 0, closed: 0 };
  const first = { ...idle, created: 1 };
  // An idle week after the start stays.
  expect(pilotWeeksSinceStart([idle, idle, first, idle])).toEqual([first, idle]);
  expect(pilotWeeksSinceStart([idle, idle])).toEqual([idle]);
  expect(pilotWeeksSinceStart([])).toEqual([]);
});
