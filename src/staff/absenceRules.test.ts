/*
 * Checks the rules for absences: the limits of a period, its short texts, which days it covers,
 * who may manage or confirm it, and which requests are handed over. Days are ISO dates, whose
 * order as text is their order in time.
 */
import { expect, test } from "vitest";
import {
  absenceLabel,
  absenceOn,
  absencePeriodProblem,
  absencePeriodShort,
  absencesOverlap,
  canConfirmAbsences,
  canManageAbsences,
  reassignPlan,
} from "./absenceRules";

const vacation = { kind: "VACATION", startsOn: "2026-10-20", endsOn: "2026-10-30", comment: null } as const;
const dayAway = { kind: "OTHER", startsOn: "2026-10-20", endsOn: "2026-10-20", comment: "Суд" } as const;

// Both ends count, so 1 January 2027 to 1 January 2028 is 365 + 1 = 366 days, the longest period
// allowed. One more day makes 367.
test.each([
  ["2027-01-01", "2028-01-01", undefined],
  ["2027-01-01", "2028-01-02", "Не длиннее года"],
  ["2029-01-01", "2027-01-01", "Конец — не раньше начала"],
])("the period %s to %s", (from, to, message) => {
  expect(absencePeriodProblem(from, to)?.message).toBe(message);
});

// "С 20.10" appears only when the given day lies before the start. Without a day, or on the first
// day itself, the label names just the end.
test("texts of an absence", () => {
  expect(absenceLabel(vacation)).toBe("В отпуске до 30.10");
  expect(absenceLabel(vacation, "2026-10-20")).toBe("В отпуске до 30.10");
  expect(absenceLabel(vacation, "2026-10-19")).toBe("С 20.10 в отпуске до 30.10");
  expect(absencePeriodShort(vacation)).toBe("20.10–30.10");
  expect(absencePeriodShort(dayAway)).toBe("20.10");
});

test("both end days belong to an absence", () => {
  expect([19, 20, 30, 31].map((day) => absenceOn([vacation], `2026-10-${day}`) !== null)).toEqual([
    false,
    true,
    true,
    false,
  ]);
  // One shared day is enough for an overlap, while a period that starts the day after the end has
  // none.
  expect(absencesOverlap(vacation, dayAway)).toBe(true);
  expect(absencesOverlap(vacation, { startsOn: "2026-10-31", endsOn: "2026-11-01" })).toBe(false);
});

test("the owner of a solo company manages absences but confirms none", () => {
  expect(canManageAbsences("OWNER", "SOLO_ENGINEER")).toBe(true);
  expect(canManageAbsences("OWNER", "FACTORY")).toBe(false);
  expect(canConfirmAbsences("OWNER", "SOLO_ENGINEER")).toBe(false);
});

// The plan keeps the order of the requests, not that of the choices, and an empty choice counts as
// none.
test("only requests with a chosen engineer are reassigned", () => {
  const requests = ["1", "2", "3"].map((id) => ({ id, number: `№${id}` }));
  expect(reassignPlan(requests, { 3: "a", 1: "b", 2: "" })).toEqual([
    { id: "1", number: "№1", engineerId: "b" },
    { id: "3", number: "№3", engineerId: "a" },
  ]);
});
