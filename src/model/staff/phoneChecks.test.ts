/*
 * Pins how the age of a background check is worded, when checks count as late or stale, and which
 * problems are listed for a phone. All times are counted back from one fixed `now`.
 */
import { expect, test } from "vitest";
import { checkAgeLabel, isNotifyCheckStale, phoneProblems } from "./phoneChecks";

const now = new Date("2027-03-01T12:00:00.000Z");
/**
 * Negative minutes give a time after `now`, whose age is held at zero.
 */
const before = (minutes: number) => new Date(now.getTime() - minutes * 60_000);

// Exactly 60 minutes is not yet late; 61 is, though the text is the same.
test.each([
  [-5, "только что", false],
  [59, "59 минут назад", false],
  [60, "1 час назад", false],
  [61, "1 час назад", true],
  [25 * 60, "1 день назад", true],
])("a check %d minutes ago reads %s", (minutes, text, late) =>
  expect(checkAgeLabel(before(minutes), now)).toEqual({ text, late }),
);

test("checks are stale a day after the last one, or after they began", () => {
  const old = before(25 * 60);
  expect(isNotifyCheckStale(null, null, now)).toBe(false);
  expect(isNotifyCheckStale(null, old, now)).toBe(true);
  // The last check outweighs the start, however old that is.
  expect(isNotifyCheckStale(before(5), old, now)).toBe(false);
});

test("what keeps notifications from a phone is listed in order", () => {
  const phone = {
    appVersion: "0.1.2",
    role: "ENGINEER",
    notifyDenied: true,
    notifyCheckedAt: before(25 * 60),
  };
  expect(phoneProblems(phone, "0.1.10", now)).toEqual([
    "версия 0.1.2, есть 0.1.10",
    "уведомления запрещены в настройках телефона",
    "фоновая проверка 1 день назад",
  ]);
  // Without a version the role alone decides, and the other problems are not listed.
  expect(phoneProblems({ ...phone, appVersion: null }, "0.1.10", now)).toEqual(["не входил из приложения"]);
  expect(phoneProblems({ ...phone, appVersion: null, role: "ADMIN" }, "0.1.10", now)).toEqual([]);
});
