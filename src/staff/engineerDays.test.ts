/*
 * Checks what the schemas for an engineer's days store and refuse, and which days a role may read
 * under each company mode.
 */
import { expect, test } from "vitest";
import { engineerDayAccess, engineerDaySchema, engineerDaysQuerySchema } from "./engineerDays";

// An `extraHours` of 0 becomes null, while a `capacityHours` of 0 is kept, because it means a day
// off. Rounding to two places comes first to 1.13 and then, for 0.004, to 0.
test.each([
  [{}, { extraHours: null, capacityHours: null, note: null }],
  [
    { extraHours: 0, capacityHours: 0, note: "  " },
    { extraHours: null, capacityHours: 0, note: null },
  ],
  [
    { extraHours: 1.125, capacityHours: 0.004, note: " гараж " },
    { extraHours: 1.13, capacityHours: 0, note: "гараж" },
  ],
])("the entry %o is stored as %o", (body, stored) => {
  expect(engineerDaySchema.parse(body)).toEqual(stored);
});

const noSuchDay = { from: "Такой даты нет" };

// January's 31 days, February's 28 and 3 of March make exactly 62, both ends counted, so March 4
// is one too many. 2028 is a leap year and 2027 is not.
test.each([
  [{ from: "2027-01-01", to: "2027-03-03" }, {}],
  [{ from: "2027-01-01", to: "2027-03-04" }, { to: "Не больше 62 дней" }],
  [{ from: "2027-03-04", to: "2026-01-01" }, { to: "Конец — не раньше начала" }],
  [{ from: " 2028-02-29 " }, {}],
  [{ from: "2027-02-29" }, noSuchDay],
  // The period is judged only when both days exist.
  [{ from: "2027-04-31", to: "2026-01-01" }, noSuchDay],
  [{ to: "1.4.2027" }, { to: "Дата в формате ГГГГ-ММ-ДД" }],
])("the query %o", (query, refusals) => {
  // A query that passes has no error, hence the empty list. The messages are then keyed by the
  // field they belong to.
  const issues = engineerDaysQuerySchema.safeParse(query).error?.issues ?? [];
  expect(Object.fromEntries(issues.map(({ path, message }) => [path[0], message]))).toEqual(refusals);
});

test.each([
  ["ENGINEER", "FLEET_OWNER", "own"],
  ["OWNER", "SOLO_ENGINEER", "own"],
  ["OWNER", "FACTORY", null],
  ["DISPATCHER", "SERVICE_CENTER", "any"],
  ["MANAGER", "SERVICE_CENTER", null],
] as const)("%s of %s reads %s days", (role, mode, access) => {
  expect(engineerDayAccess(role, mode)).toBe(access);
});
