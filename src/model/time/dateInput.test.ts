/*
 * Covers date fields from single key presses to the stored value. The shaping functions get the
 * new text together with the text before it, and the parsers turn the finished text into an ISO
 * day or a UTC instant. Parsing and formatting of moments depend on the display zone, which is
 * shared state unless a zone is passed.
 */
import { afterEach, expect, test } from "vitest";
import {
  formatDateTimeInput,
  parseDateInput,
  parseDateTimeInput,
  readDay,
  shapeDateInput,
  shapeYearFirst,
  zoneHint,
} from "./dateInput";
import { setDisplayTimeZone } from "./timeZones";

afterEach(() => setDisplayTimeZone());

// Days that don't exist are refused instead of carried into the next month, and a text with a time
// is no day.
test.each([
  ["1.2.2024", "2024-02-01"],
  [" 29.02.2024 ", "2024-02-29"],
  ["29.02.2023", null],
  ["31.04.2024", null],
  ["00.01.2024", null],
  ["01.13.2024", null],
  ["01.01.0099", null],
  ["01.02.24", null],
  ["01.02.2024 10:00", null],
  ["", null],
])("typed day %j", (text, day) => {
  expect(parseDateInput(text)).toBe(day);
});

test("an unreadable day is not an empty one", () => {
  // Null stands for an empty field and undefined for unreadable text, so callers must not treat
  // the two alike.
  expect([" ", "31.12.2027", "31.12"].map(readDay)).toEqual([null, "2027-12-31", undefined]);
});

// Without a time the moment is 18:00 in the given zone, five hours ahead of UTC here, hence
// 13:00Z.
test.each([
  ["01.02.2024 9:05", "2024-02-01T04:05:00.000Z"],
  ["05.03.2024", "2024-03-05T13:00:00.000Z"],
  ["1.1.2024  00:00", "2023-12-31T19:00:00.000Z"],
  ["01.02.2024 24:00", null],
  ["01.02.2024 23:60", null],
  ["01.02.2024 09:5", null],
  ["30.02.2024 09:05", null],
])("typed date and time %j", (text, instant) => {
  expect(parseDateTimeInput(text, "Asia/Yekaterinburg")).toBe(instant);
});

test("fields are read and written in the display zone", () => {
  setDisplayTimeZone("Asia/Kamchatka");
  // Seconds are cut off, so reading the text back gives 12:05:00 and not the original 12:05:30.
  expect(formatDateTimeInput("2024-12-31T12:05:30Z")).toBe("01.01.2025 00:05");
  expect(parseDateTimeInput("01.01.2025 00:05")).toBe("2024-12-31T12:05:00.000Z");
  expect(zoneHint()).toBe(" (МСК+9)");
  expect(formatDateTimeInput(null)).toBe("");
});

/** Types one key after another; "<" deletes the last character. */
const typedInto = (keys: string, kind: "day" | "moment" = "moment") =>
  [...keys].reduce(
    (text, key) => shapeDateInput(kind, key === "<" ? text.slice(0, -1) : text + key, text),
    "",
  );

// In "241<" the deletion leaves "24.", whose dot goes too, giving "24". A separator returns only
// with the next digit.
test.each([
  ["241220261600", "24.12.2026 16:00"],
  ["24.12.2026 16:00", "24.12.2026 16:00"],
  ["24.12.2026, 16:00", "24.12.2026 16:00"],
  ["24,12,2026 16,00", "24.12.2026 16:00"],
  ["2412<", "24.1"],
  ["241<", "24"],
  ["1.2.2027", "1.2.2027"],
  ["1.2.20279:30", "1.2.2027 9:30"],
  ["1.2<", "1"],
])("typing %s gives %s", (keys, text) => {
  expect(typedInto(keys)).toBe(text);
});

// "2412.2026" has the same digits as the text before it and is shorter, so only a dot was deleted
// and the old text comes back.
test.each([
  ["241220261600", "", "24.12.2026 16:00"],
  ["24.12.2026, 16:00", "", "24.12.2026 16:00"],
  ["24.2.2026", "24.12.2026", "24.2.2026"],
  ["24.02.2026", "24.2.2026", "24.02.2026"],
  ["2412.2026", "24.12.2026", "24.12.2026"],
  ["", "24.12.2026", ""],
])("%j in place of %j gives %j", (typed, before, text) => {
  expect(shapeDateInput("moment", typed, before)).toBe(text);
});

test("a whole moment put in at once is turned round", () => {
  expect(shapeYearFirst("isoMoment", "1.2.2027 16:00", "")).toBe("2027-02-01 16:00");
});

// The day kind has three groups, and digits beyond the last one are dropped.
test("a day takes no time", () => {
  expect(typedInto("241220261600", "day")).toBe("24.12.2026");
});

// "25122026" is first shaped as "2512-20-26", which is no real day, so its digits are read again
// as 25.12.2026. "31022026" is real in neither order and stays as shaped.
test.each([
  ["iso", "20261225", "2026-12-25"],
  ["iso", "25122026", "2026-12-25"],
  ["iso", "25.12.2026", "2026-12-25"],
  ["iso", "1.2.2027", "2027-02-01"],
  ["iso", "31022026", "3102-20-26"],
  ["isoMoment", "25.12.2026 9:30", "2026-12-25 09:30"],
  ["isoMoment", "25.12.2026, 16:00", "2026-12-25 16:00"],
  ["isoMoment", "251220261600", "2026-12-25 16:00"],
  ["isoMoment", "2026-12-25 16:00", "2026-12-25 16:00"],
  ["month", "202611", "2026-11"],
  ["month", "112026", "2026-11"],
  ["month", "11.2026", "2026-11"],
  ["month", "132026", "1320-26"],
] as const)("with the year first, a %s typed as %s reads %s", (kind, keys, text) => {
  expect([...keys].reduce((before, key) => shapeYearFirst(kind, before + key, before), "")).toBe(text);
});
