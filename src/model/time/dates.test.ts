/*
 * Checks how instants and deadlines read on screen. The formatters first turn an instant into wall
 * time in a zone, the display zone by default, and cut their texts from that. Deadline labels work
 * on the plain difference between two instants, so the zone plays no part in them.
 */
import { afterEach, expect, test } from "vitest";
import {
  deadlineLabel,
  formatDate,
  formatDateTime,
  formatDateTimeIn,
  formatDateTimeShort,
  formatTime,
  isOverdue,
} from "./dates";
import { setDisplayTimeZone } from "./timeZones";

// The display zone outlives a test, so it is put back before the next one relies on Moscow time.
afterEach(() => setDisplayTimeZone());

test("an instant shows in the display zone, also in one set later", () => {
  const instant = "2024-03-05T21:30:00Z";
  expect([formatDate(instant), formatTime(instant), formatDateTime(instant)]).toEqual([
    "06.03.2024",
    "00:30",
    "06.03.2024, 00:30",
  ]);
  // The default zone is looked up at each call, so a change takes effect without reloading
  // anything.
  setDisplayTimeZone("Asia/Kamchatka");
  expect(formatDateTime(new Date(instant))).toBe("06.03.2024, 09:30");
  setDisplayTimeZone("Mars/Olympus");
  expect(formatDateTime(instant)).toBe("06.03.2024, 00:30");
});

test("a zone is named only when it is not the display zone", () => {
  expect(formatDateTimeIn("2024-03-05T06:07:00Z", "Asia/Yekaterinburg")).toBe("05.03.2024, 11:07 (МСК+2)");
  expect(formatDateTimeIn("2024-03-05T06:07:00Z", "Europe/Moscow")).toBe("05.03.2024, 09:07");
});

test("an empty instant is a dash everywhere", () => {
  for (const format of [formatDate, formatTime, formatDateTime]) expect(format("")).toBe("—");
  expect(formatDateTimeShort(undefined)).toBe("—");
  expect(formatDateTimeIn(null, "Asia/Omsk")).toBe("—");
});

// The years are compared in the display zone: 20:59Z on 31 December is still 2024 in Moscow, while
// 21:00Z is already 2025.
test.each([
  ["2024-03-05T06:07:00Z", "2024-12-31T20:59:00Z", "05.03 09:07"],
  ["2024-03-05T06:07:00Z", "2024-12-31T21:00:00Z", "05.03.24 09:07"],
  ["2023-12-31T22:00:00Z", "2023-12-31T20:00:00Z", "01.01.24 01:00"],
])("%s seen at %s", (instant, now, text) => {
  expect(formatDateTimeShort(instant, new Date(now))).toBe(text);
});

// Amounts are rounded down, but the sign of the difference decides lateness: 30 seconds late reads
// as 0 minutes and is still overdue.
test.each([
  ["2024-03-06T14:00:00Z", "Осталось 1 день", false],
  ["2024-03-05T12:21:59Z", "Осталось 21 минута", false],
  ["2024-03-05T12:00:00Z", "Осталось 0 минут", false],
  ["2024-03-05T11:59:30Z", "Просрочена на 0 минут", true],
  ["2024-03-05T08:50:00Z", "Просрочена на 3 часа", true],
  ["2024-02-23T12:00:00Z", "Просрочена на 11 дней", true],
])("due %s: %s", (due, text, overdue) => {
  const now = new Date("2024-03-05T12:00:00Z");
  expect(deadlineLabel(due, "ASSIGNED", now)).toEqual({ text, overdue });
  expect(isOverdue(due, "ASSIGNED", now)).toBe(overdue);
  // A terminal status gives no label even for a deadline long past, and `isOverdue` turns that
  // null into false.
  expect(deadlineLabel(due, "CLOSED", now)).toBeNull();
  expect(isOverdue(due, "CANCELLED", now)).toBe(false);
});
