/*
 * Checks the texts of a day's card and the way its editor turns stored hours into typed text and
 * back. One fixture of a partly filled day is varied from case to case.
 */
import { describe, expect, it } from "vitest";
import { dayLabel } from "../dayLabel";
import type { EngineerDay } from "../engineerDays";
import { dayEntry, dayNotes, dayRequestLine, dayState, dayTyped } from "./dayRules";

/**
 * The 5 planned hours are 3 from the first request and an estimated 2 for the one without a
 * duration, which `unknown` counts. With 1 extra hour that makes the "≈6 / 8 ч" expected below.
 */
const day: EngineerDay = {
  date: "2026-01-05",
  count: 2,
  planned: 5,
  unknown: 1,
  extra: 1,
  capacity: 8,
  dayOff: false,
  absent: null,
  extraHours: 1,
  capacityHours: null,
  note: null,
  requests: [
    { id: "1", number: "KV-2041", customer: "Карьер", title: "", plannedHours: 3 },
    { id: "2", number: "KV-2042", customer: "Карьер", title: "", plannedHours: null },
  ],
};
const empty = { count: 0, planned: 0, unknown: 0, extra: 0, requests: [] };

// 8 planned hours and 1 extra exceed the capacity of 8. An absence is named ahead of any load,
// even with requests due.
it.each<[string, Partial<EngineerDay>, string]>([
  ["some hours estimated", {}, "≈6 / 8 ч"],
  ["too much", { planned: 8, unknown: 0 }, "9 / 8 ч — перегруз"],
  ["a vacation with requests due", { absent: "VACATION", capacity: 0 }, "Отпуск"],
  ["a day off", { dayOff: true, capacity: 0 }, "Выходной"],
])("%s: %o is headed %s", (_, change, text) => {
  expect(dayState({ ...day, ...change }).text).toBe(text);
});

it("names the day, its requests, and what else keeps the engineer busy", () => {
  expect(dayLabel(day.date)).toBe("пн 05.01");
  expect(day.requests.map(dayRequestLine)).toEqual(["2041 · Карьер · 3 ч", "2042 · Карьер · ≈2 ч"]);
  // The last four characters of "KV-978" are "-978", so the hyphen has to be cut off as well.
  expect(dayRequestLine({ ...day.requests[0]!, number: "KV-978" })).toBe("978 · Карьер · 3 ч");
  expect(dayNotes({ ...day, note: "гараж" }).outside).toBe("Вне КАЛВОР: 1 ч — гараж");
  // Without extra hours the note stands alone, and it doesn't stop the day from being free.
  expect(dayNotes({ ...day, ...empty, note: "гараж" })).toMatchObject({ outside: "гараж", isFree: true });
  expect(dayNotes({ ...day, ...empty, dayOff: true }).isFree).toBe(false);
});

describe("the editor of a day", () => {
  it("opens without hours where none or 0 are stored", () => {
    // A stored 0 and null both open as a blank field, and 7.5 is shown with a decimal comma.
    const stored = { extraHours: 0, capacityHours: 7.5, note: null };
    expect(dayTyped(stored)).toEqual({ extraHours: "", capacityHours: "7,5", note: "" });
  });
  // On a day off the capacity text is not read at all, so "шесть" does no harm and 0 is sent. On a
  // working day the same text makes the whole entry null, as does "1,5,5" in the extra hours.
  it.each([
    ["1,5", "", false, { extraHours: 1.5, capacityHours: null, note: "гараж" }],
    ["", "шесть", true, { extraHours: null, capacityHours: 0, note: "гараж" }],
    ["", "шесть", false, null],
    ["1,5,5", "", false, null],
  ])("extra %j, capacity %j, day off %s: sends %o", (extraHours, capacityHours, dayOff, entry) => {
    expect(dayEntry({ extraHours, capacityHours, note: " гараж " }, dayOff)).toEqual(entry);
  });
});
