/*
 * Checks the conversion between UTC instants and wall time in a named zone, in both directions,
 * and the labels and fallbacks for zones. Wall time is text cut to the minute, or numeric parts
 * with months counted from 1. A zone the platform doesn't know is treated as Moscow.
 */
import { expect, test } from "vitest";
import {
  fromZonedInput,
  mskLabel,
  supportedTimeZone,
  timeZoneLabel,
  toZonedInput,
  zonedParts,
  zonedToDate,
} from "./timeZones";

// The two Berlin rows lie a minute apart, yet the wall goes from 02:59 back to 02:00. That hour
// occurs twice, so a wall time alone may not name one instant.
test.each([
  ["Europe/Moscow", "2024-03-05T21:30:00Z", "2024-03-06T00:30"],
  ["Europe/Moscow", "2024-03-05T21:00:00Z", "2024-03-06T00:00"],
  ["Asia/Kamchatka", "2024-12-31T12:14:59Z", "2025-01-01T00:14"],
  // Its clocks were another hour away from Moscow's until that summer.
  ["Asia/Novosibirsk", "2016-01-01T00:00:00Z", "2016-01-01T06:00"],
  ["Asia/Novosibirsk", "2026-01-01T00:00:00Z", "2026-01-01T07:00"],
  ["Pacific/Kiritimati", "2024-02-28T10:00:00Z", "2024-02-29T00:00"],
  ["Pacific/Pago_Pago", "2024-03-01T10:59:00Z", "2024-02-29T23:59"],
  ["Asia/Kathmandu", "2024-03-05T00:00:00Z", "2024-03-05T05:45"],
  // The zone's clocks went back an hour at 01:00 UTC.
  ["Europe/Berlin", "2024-10-27T00:59:00Z", "2024-10-27T02:59"],
  ["Europe/Berlin", "2024-10-27T01:00:00Z", "2024-10-27T02:00"],
])("%s at %s shows %s", (zone, instant, wall) => {
  expect(toZonedInput(instant, zone)).toBe(wall);
});

// Seconds are dropped, and a day that doesn't exist carries over: 30 February 2024 becomes 1
// March. Callers that want it refused must check the day first.
test.each([
  ["2024-03-06T00:30", "Europe/Moscow", "2024-03-05T21:30:00.000Z"],
  ["2024-03-06T00:30:59", "Asia/Kamchatka", "2024-03-05T12:30:00.000Z"],
  // An hour after the change to summer time, when the first guess still finds winter time.
  ["2024-03-10T03:30", "America/New_York", "2024-03-10T07:30:00.000Z"],
  ["2024-02-30T10:00", "Europe/Moscow", "2024-03-01T07:00:00.000Z"],
  ["06.03.2024", "Europe/Moscow", null],
])("%s in %s is %s", (text, zone, instant) => {
  expect(fromZonedInput(text, zone)).toBe(instant);
});

// Month 13 of 2024 comes back as January 2025.
test("parts out of range carry over", () => {
  const parts = { year: 2024, month: 13, day: 1, hour: 0, minute: 0 };
  expect(zonedParts(zonedToDate(parts, "Asia/Omsk"), "Asia/Omsk")).toEqual({
    ...parts,
    year: 2025,
    month: 1,
  });
});

// Offsets are shown in whole hours: Kolkata is 2.5 hours ahead of Moscow and reads +3. A zone
// without a Russian name is labelled by its identifier.
test.each([
  ["Europe/Kaliningrad", "МСК−1", "Калининград (МСК−1)"],
  ["Europe/Moscow", "МСК", "Москва (МСК)"],
  ["Asia/Kamchatka", "МСК+9", "Камчатка (МСК+9)"],
  ["Asia/Kolkata", "МСК+3", "Asia/Kolkata"],
  ["Asia/Tomsk", "МСК+4", "Asia/Tomsk"],
])("labels of %s", (zone, msk, label) => {
  expect([mskLabel(zone), timeZoneLabel(zone)]).toEqual([msk, label]);
});

// A supported zone is kept as it is. Tomsk gets Novosibirsk, whose clocks agree with its own, and
// a zone without such a match gets Moscow.
test.each([
  ["Asia/Krasnoyarsk", "Asia/Krasnoyarsk"],
  ["Asia/Tomsk", "Asia/Novosibirsk"],
  ["Europe/Volgograd", "Europe/Moscow"],
  ["Pacific/Kiritimati", "Europe/Moscow"],
  ["Mars/Olympus", "Europe/Moscow"],
  ["", "Europe/Moscow"],
])("a company registered in %j gets %s", (zone, supported) => {
  expect(supportedTimeZone(zone)).toBe(supported);
});

// The time and the label fall back together, so Moscow time is not shown under another offset.
test("a zone that the phone does not know shows Moscow time", () => {
  expect(toZonedInput("2024-03-05T21:30:00Z", "Mars/Olympus")).toBe("2024-03-06T00:30");
  expect(mskLabel("Mars/Olympus")).toBe("МСК");
});
