/*
 * Checks how thrown values become a crash report and how long fields are cut.
 */
import { expect, test } from "vitest";
import { toCrashReport } from "./crashReports";

// 17 is neither an Error nor a string, so a general text replaces it.
test.each([
  ["Всё сломалось", "Error: Всё сломалось"],
  [17, "Error: Неизвестная ошибка"],
  [new TypeError("x is null"), "TypeError: x is null"],
])("%o is reported as %s", (thrown, message) => {
  expect(toCrashReport(thrown, null, true)).toMatchObject({ message, screen: null, fatal: true });
});

test("a report fits what the server takes", () => {
  const report = toCrashReport(new Error("x".repeat(3000)), `/${"y".repeat(300)}`, false);
  expect([report.message.length, report.screen?.length]).toEqual([2000, 200]);
});
