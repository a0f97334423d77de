/*
 * Checks the plain functions behind an operator's shifts with fixed inputs: how hours and
 * durations are worded, how typed engine hours are refused or warned about, how the shift list is
 * filtered and how a downtime ends. Nothing is rendered or sent, so the expected Russian texts
 * must match the functions' wording to the letter.
 */
import { expect, test } from "vitest";
import { type CurrentShift, withDowntime } from "./currentShift";
import { filterShifts, SHIFT_FILTER_KEYS, shiftFilterSuffix } from "./shiftFilters";
import { endHoursError, endHoursWarning, startHoursWarning } from "./shiftReadings";
import { durationText, formatShiftHours, hoursGapText } from "./shiftTexts";

test("hours and durations", () => {
  expect([0, 7.5, 1 / 3, 1234.5].map(formatShiftHours)).toEqual(["0 ч", "7,5 ч", "0,33 ч", "1\u00A0234,5 ч"]);
  // Minutes are rounded before they are split: 59.6 becomes 60 and so "1 ч", not "60 мин".
  // Negative input counts as 0.
  expect([59.6, -5, 125, 40].map(durationText)).toEqual(["1 ч", "0 мин", "2 ч 5 мин", "40 мин"]);
  expect([0, 3, -3].map(hoursGapText)).toEqual([
    null,
    "+3 мото·ч вне смен",
    "счётчик меньше прошлой смены на 3",
  ]);
});

// Each row holds the typed text, the refusal and the warning. 61 minutes round up to 2 hours and
// one more is spared, so 1003 passes and 1004 warns. With a limit of 36, 1036 is still accepted
// and 1037 refused.
test.each([
  [" ", "Моточасы — целым числом", null],
  ["1000,5", "Моточасы — целым числом", null],
  ["-1", "Моточасы — целым числом", null],
  ["999", "Меньше, чем в начале смены (1000) — проверьте счётчик", null],
  ["1 000", null, null],
  ["1003", null, null],
  ["1004", null, "Больше, чем идёт смена (2 ч) — проверьте счётчик"],
  ["1036", null, "Больше, чем идёт смена (2 ч) — проверьте счётчик"],
  [
    "1037",
    "Больше 36 мото·ч за смену — проверьте счётчик",
    "Больше, чем идёт смена (2 ч) — проверьте счётчик",
  ],
])("the reading %j after 61 minutes from 1000", (text, error, warning) => {
  expect(endHoursError(1000, text, 36)).toBe(error);
  expect(endHoursWarning(1000, text, 61)).toBe(warning);
});

test("a first reading may lie a day above the card's", () => {
  expect(startHoursWarning(1000, 1024)).toBeNull();
  expect(startHoursWarning(1000, 1025)).toBe(
    "Больше, чем в карточке, на 25 — машина работала без смены? Проверьте счётчик",
  );
});

test("the filters of the shift list", () => {
  const signed = { name: "Ли", position: "прораб", signedAt: "2026-10-20T18:00:00Z" };
  const shifts = [
    { id: "signed", endedAt: "2026-10-20T18:00:00Z", signed, hoursGap: 0 },
    { id: "unsigned", endedAt: "2026-10-20T18:00:00Z", signed: null, hoursGap: -2 },
    { id: "open", endedAt: null, signed: null, hoursGap: null },
  ];
  // The inner lists follow the order of SHIFT_FILTER_KEYS. The open shift has no signature either,
  // yet it is not listed with the unsigned one.
  expect(SHIFT_FILTER_KEYS.map((key) => filterShifts(shifts, key).map(({ id }) => id))).toEqual([
    ["signed", "unsigned", "open"],
    ["unsigned"],
    ["open"],
    ["unsigned"],
  ]);
  expect([shiftFilterSuffix(), shiftFilterSuffix("unsigned")]).toEqual(["", "_без_подписи"]);
});

test("a new downtime ends the running one", () => {
  const downtime = { id: "1", category: "WEATHER", startedAt: "2026-10-20T08:00:00Z" } as const;
  const shift = { id: "s", downtime: null, downtimeMinutes: 5 } as CurrentShift;
  const stopped = withDowntime(shift, downtime, downtime.startedAt);
  expect(stopped).toEqual({ ...shift, downtime });
  // 10 min 40 s round to 11, which are added to the 5 minutes already counted.
  expect(withDowntime(stopped, null, "2026-10-20T08:10:40Z")).toEqual({ ...shift, downtimeMinutes: 16 });
});
