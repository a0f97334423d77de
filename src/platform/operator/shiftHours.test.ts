/*
 * Pins down how downtime is counted in calendar days, priced, and taken out of a running shift,
 * all against one fixed `now`.
 */
import { expect, test } from "vitest";
import { downtimeCost, downtimeDays } from "./downtimeDays";
import { shiftHours } from "./shiftHours";

const at = (time: string) => `2026-10-20T${time}:00Z`;
const now = at("18:00");

// 22:30 to 00:30 UTC crosses midnight in UTC but is 01:30 to 03:30 of one day in Moscow. Kamchatka
// is 12 hours ahead, so 11:30 to 12:30 UTC spans its midnight. An end before the start counts as
// one day.
test.each([
  [at("22:30"), "2026-10-21T00:30:00Z", "UTC", 2],
  [at("22:30"), "2026-10-21T00:30:00Z", "Europe/Moscow", 1],
  [at("11:30"), at("12:30"), "Asia/Kamchatka", 2],
  [at("08:00"), null, "UTC", 1],
  [at("08:00"), "2026-10-18T08:00:00Z", "UTC", 1],
])("the downtime from %s to %s in %s: %i days", (from, to, zone, days) => {
  expect(downtimeDays(from, to, now, zone)).toBe(days);
});

test("the cost of downtime is rounded to the kopeck", () => {
  expect(downtimeCost(3, 0.335)).toBe(1.01);
  expect(downtimeCost(3, null)).toBeNull();
});

const weather = (from: string, to: string | null) =>
  ({ category: "WEATHER", startedAt: at(from), endedAt: to && at(to) }) as const;
const repair = (from: string, to: string) =>
  ({ category: "REPAIR", startedAt: at(from), endedAt: at(to) }) as const;

// In the first case 20 minutes of weather and 30 of repair fall between 08:00 and 18:00. That
// leaves 550 of 600 minutes as work, 9.17 hours, and the 20 paid minutes make 570 billable.
test.each([
  [
    "counts only what lies within the shift",
    [weather("06:00", "08:20"), repair("17:30", "20:00")],
    { total: 10, work: 9.17, downtime: 0.83, paidDowntime: 0.33, billable: 9.5 },
  ],
  [
    "caps overlapping downtimes at the shift",
    [weather("08:00", null), repair("09:00", "17:00")],
    { total: 10, work: 0, downtime: 10, paidDowntime: 10, billable: 10 },
  ],
  [
    "leaves out what ended before",
    [repair("05:00", "07:00")],
    { total: 10, work: 10, downtime: 0, paidDowntime: 0, billable: 10 },
  ],
])("%s", (_, downtimes, hours) => {
  const shift = { startedAt: at("08:00"), endedAt: null };
  expect(shiftHours(shift, downtimes, ["WEATHER"], now)).toEqual(hours);
});
