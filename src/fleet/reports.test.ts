/*
 * Checks the texts and periods of the fleet reports by calling their functions with small made-up
 * rows, without rendering a screen. Many expectations are whole strings, so a change of wording or
 * of separator fails here as well as a wrong count.
 */
import { expect, it, test } from "vitest";
import type { Line } from "@/ui/Lines";
import type { RepairCheckRow } from "./quality/qualityRecords";
import { checkLists, performerText, replacedText } from "./quality/qualityTexts";
import type { LongDowntime, StageMinutes } from "./reliability/reliabilityRecords";
import { longDowntimeLines, repeatedCaseLines, stageLines } from "./reliability/reliabilityTexts";
import { last30Days, typedPeriod } from "./reportPeriod";

/**
 * Reduces lines to their bare text: falsy entries are dropped, strings stay, and objects give
 * their text.
 */
const texts = (lines: readonly Line[]) =>
  lines.flatMap((line) => (line ? [typeof line === "string" ? line : line.text] : []));

// Both ends count: 1 January to 3 April is 31 + 28 + 31 + 3 = 93 days and passes, while 4 April
// makes 94 and fails. One single day is enough, but a reversed period, a day that doesn't exist or
// an added time gives none.
it.each([
  ["01.01.2026", "03.04.2026", true],
  ["1.1.2026", "01.01.2026", true],
  ["01.01.2026", "04.04.2026", false],
  ["02.01.2026", "01.01.2026", false],
  ["31.02.2026", "01.03.2026", false],
  ["01.01.2026 10:00", "02.01.2026", false],
])("a report from %s to %s", (from, to, isShort) => {
  expect(typedPeriod({ from, to }) !== null).toBe(isShort);
});

it("begins with 30 days, in the company's zone", () => {
  // At 22:00 UTC on the 30th the display zone already has the 31st; 29 days back from there is the
  // 2nd, which makes 30 days with both ends.
  expect(last30Days("2026-10-30T22:00:00Z")).toEqual({ from: "2026-10-02", to: "2026-10-31" });
});

test("checks after repairs by what they have shown", () => {
  const rows = ["CONFIRMED", "REPEAT", "SUPERSEDED"].map((result) => ({ result }) as RepairCheckRow);
  const titles = (some: RepairCheckRow[]) => checkLists(some).map(({ title }) => title);
  // The lists overlap: three rows give 2 + 0 + 1 here and one more in the replaced text.
  expect(titles(rows)).toEqual(["Проверено · 2", "Ждёт проверки · 0", "Повторная поломка · 1"]);
  expect(replacedText(rows)).toBe("Заменено новой проверкой · 1");
  expect(replacedText(rows.slice(0, 2))).toBeNull();
  const performer = { key: "k", name: "Барсуков", checked: 1, repeats: 1, firstPass: 0 };
  // Zero is a result and is shown as 0%; only null means that nothing has been checked.
  expect(performerText(performer)).toMatch(/ · с первого раза 0%$/);
  expect(performerText({ ...performer, firstPass: null })).toMatch(/ · нет результатов проверок$/);
});

test("what a downtime was spent on", () => {
  // Hours don't roll over into days: 1500 minutes are 25 hours.
  const minutes: StageMinutes = { UNCLASSIFIED: 0, ENGINEER: 59, PARTS: 1500, REPAIR: 60, ACCEPTANCE: 0 };
  expect(texts(stageLines(minutes)).slice(0, 4)).toEqual([
    "Нет данных об этапе · 0 ч 0 мин",
    "Ожидание инженера · 0 ч 59 мин",
    "Ожидание запчастей · 25 ч 0 мин",
    "Ремонт · 1 ч 0 мин",
  ]);
  const downtime: LongDowntime = {
    id: "d",
    equipmentId: "m",
    equipment: "БЛ-1",
    requestId: null,
    number: "",
    minutes: 61,
    reason: "Течь",
    longestStage: "REPAIR",
    currentStage: "PARTS",
    responsible: "Волков",
    nextStep: null,
  };
  expect(texts(longDowntimeLines(downtime))).toEqual([
    "БЛ-1",
    "1 ч 1 мин · Течь",
    "Дольше всего · Ремонт",
    "Сейчас · Ожидание запчастей · Волков",
  ]);
  const repeat = { id: "r", number: "12", previousId: "p", previousNumber: "З-1", symptom: "Течь" };
  // Without a request to open, the case leads to the list of intakes.
  const [number] = repeatedCaseLines({ ...repeat, requestId: null, previousWorks: null, works: null });
  expect(number).toMatchObject({ to: "/intakes" });
});
