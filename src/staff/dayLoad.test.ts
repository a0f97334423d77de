/*
 * Checks how a day's load is added up, labelled and judged, and when an engineer is warned about
 * taking more hours.
 */
import { expect, test } from "vitest";
import { dayLoad, dayLoadWarning, hoursNumber, isOverloaded, loadLabel, loadRatio } from "./dayLoad";

/**
 * Adds up to 5.75: 1.5 and 2.25, with 2 counted for the request without hours, which also brings
 * the "≈".
 */
const requests = [{ plannedHours: 1.5 }, { plannedHours: null }, { plannedHours: 2.25 }];

test.each([
  [8, "8"],
  [0.25, "0,25"],
  [7.125, "7,13"],
])("%s hours", (hours, text) => {
  expect(hoursNumber(hours)).toBe(text);
});

// A day is overloaded only above its capacity, so 8 of 8 is not. On a day off any work is too much
// and the ratio is infinite; an absence overrides the given 6 hours with 0.
test.each([
  ["an empty day", { requests: [] }, "0 / 8 ч", 0, false],
  ["some hours unknown", { requests, workHoursPerDay: 10 }, "≈5,75 / 10 ч", 0.575, false],
  ["full to the hour", { requests, extraHours: 2.25, workHoursPerDay: 8 }, "≈8 / 8 ч", 1, false],
  ["its own capacity", { requests: [], workHoursPerDay: 8, capacityHours: 10 }, "0 / 10 ч", 0, false],
  ["a day off", { requests: [{ plannedHours: 2 }], capacityHours: 0 }, "2 / 0 ч", Infinity, true],
  ["an absence", { requests: [], capacityHours: 6, absent: true }, "0 / 0 ч", 0, false],
])("the load of %s", (_, day, label, ratio, overloaded) => {
  const load = dayLoad(day);
  expect([loadLabel(load), loadRatio(load), isOverloaded(load)]).toEqual([label, ratio, overloaded]);
});

const day = { planned: 0.2, extra: 0, capacity: 0.21, dayOff: false };

// An absence is told before a day off. NaN hours give no warning, since no comparison with NaN
// holds.
test.each([
  [{ ...day, absent: "SICK", dayOff: true }, 0, "20.10 вы на больничном"],
  [{ ...day, absent: "OTHER" }, 0, "20.10 вы отсутствуете"],
  [{ ...day, dayOff: true }, 0, "20.10 у вас выходной"],
  // 0.2 + 0.01 is above 0.21 in floating point.
  [day, 0.01, null],
  [day, 0.02, "На 20.10 уже 0,2 из 0,21 ч"],
  [day, Number.NaN, null],
] as const)("a warning for %o and %s h more", (load, add, warning) => {
  expect(dayLoadWarning("2026-10-20", load, add)).toBe(warning);
});
