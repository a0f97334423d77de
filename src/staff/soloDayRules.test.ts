/*
 * Runs one table of cases through soloDayText. Each row lays its change over the same base day,
 * passes hours and a request id, and expects the exact warning or null.
 */
import { expect, test } from "vitest";
import type { EngineerDay } from "./engineerDays";
import { soloDayText } from "./soloDayRules";

/**
 * The request "own" has no stored hours and so counts as two, which leaves 7 - 2 = 5 for the
 * others. Adding 3 makes 8 of 8 and fits; adding 4 makes 9 and warns.
 */
const day = {
  date: "2026-03-05",
  planned: 7,
  extra: 0,
  capacity: 8,
  unknown: 1,
  dayOff: false,
  absent: null,
  requests: [
    { id: "own", plannedHours: null },
    { id: "other", plannedHours: 5 },
  ],
} as unknown as EngineerDay;

test.each<[string, object, number | null | undefined, string | undefined, string | null]>([
  ["its own hours don't count twice", {}, 3, "own", null],
  ["one hour more than fits", {}, 4, "own", "⚠ На 05.03 уже 5 из 8 ч. Сохранить можно"],
  ["an empty field counts as two hours", {}, null, undefined, "⚠ На 05.03 уже 7 из 8 ч. Сохранить можно"],
  ["unreadable hours", {}, undefined, undefined, null],
  [
    "unreadable hours on a sick day",
    { absent: "SICK" },
    undefined,
    "own",
    "⚠ 05.03 вы на больничном. Сохранить можно",
  ],
])("%s", (_case, change, hours, requestId, expected) => {
  expect(soloDayText({ ...day, ...change }, hours, requestId)).toBe(expected);
});
