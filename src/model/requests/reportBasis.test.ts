/*
 * Checks the path of a refused completion: the server's report is recognised in the error, then
 * becomes the basis of a second attempt, with either side's report as its content. The summary
 * shown for a report is checked as well.
 */
import { expect, test } from "vitest";
import { reportSummary, withReportChoice } from "./reportBasis";
import { reportConflict } from "./reportConflict";

const SERVER = {
  engineerReport: "Заменён насос, течи больше нет",
  engineerHours: 3,
  equipmentHoursAtWork: null,
};

test("only a refusal with the whole current report and nothing else in it is a report conflict", () => {
  // Varies only the code and the report; a missing field is refused just like an extra one.
  const refusal = (currentReport: unknown, code = "STALE_VERSION") =>
    reportConflict(Object.assign(new Error(), { code, details: { currentReport, version: 2 } }));
  expect(refusal(SERVER)).toEqual(SERVER);
  expect(refusal(SERVER, "INVALID_TRANSITION")).toBeUndefined();
  expect(refusal({ ...SERVER, parts: [] })).toBeUndefined();
  expect(refusal({ engineerReport: null, engineerHours: 1 })).toBeUndefined();
  expect(reportConflict(new Error())).toBeUndefined();
  expect(reportConflict(undefined)).toBeUndefined();
});

test("a refused completion goes again with the device's report or with the server's", () => {
  const body = {
    engineerReport: "Отчёт с устройства о насосе",
    engineerHours: 2,
    parts: [],
    reportBasis: null,
  };
  expect(withReportChoice(body, SERVER, false)).toEqual({ ...body, reportBasis: SERVER });
  // The server's fields replace the device's, while the parts remain those of the body.
  expect(withReportChoice(body, SERVER, true)).toEqual({ ...SERVER, parts: [], reportBasis: SERVER });
  expect(withReportChoice([body], SERVER, false)).toBeNull();
});

// Each row breaks one condition. The first report has 13 characters once trimmed, so its blanks
// must not count.
test.each([
  { engineerReport: " Заменён насос         " },
  { engineerReport: null },
  { engineerHours: null },
  { engineerHours: 0 },
  { engineerHours: 24.5 },
])("a server report with %j cannot complete the work", (fields) => {
  const basis = { ...SERVER, ...fields };
  expect(withReportChoice({}, basis, true)).toBeNull();
  // The basis is not judged when the device's report is kept.
  expect(withReportChoice({}, basis, false)).toEqual({ reportBasis: basis });
});

// Zero is shown as a number, and "4,5" stays as typed. A value of the wrong type, such as true,
// fails the whole parse, so the valid report text is lost too.
test.each([
  [{ engineerReport: "Готово", engineerHours: 4.5 }, "Готово", "Часы работы: 4.5 · Моточасы: —"],
  [
    { engineerReport: "", engineerHours: "4,5", equipmentHoursAtWork: 0 },
    "Отчёт отсутствует",
    "Часы работы: 4,5 · Моточасы: 0",
  ],
  [{ engineerReport: "Готово", engineerHours: true }, "Отчёт отсутствует", "Часы работы: — · Моточасы: —"],
  [null, "Отчёт отсутствует", "Часы работы: — · Моточасы: —"],
])("the summary of %j", (value, report, hours) => {
  expect(reportSummary(value)).toEqual([report, hours]);
});
