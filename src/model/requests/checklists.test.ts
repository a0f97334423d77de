/*
 * Checks how shared steps are merged, how the checklist line is worded and how it replaces an
 * earlier one in a report.
 */
import { expect, test } from "vitest";
import { checklistReportLine, requestChecklist, withChecklistLine } from "./checklists";

test("a step that several work types share is listed once", () => {
  expect(requestChecklist([{ checklist: ["А", "Б"] }, { checklist: ["В", "А"] }])).toEqual(["А", "Б", "В"]);
});

// Done steps from outside the checklist do not count: В is ignored in the second case, which
// leaves 1 of 2.
test.each([
  [[], ["А"], null],
  [["А", "Б"], ["Б", "В"], "Чек-лист: 1 из 2, не выполнено: А"],
  [["А", "Б", "В"], [], "Чек-лист: 0 из 3, не выполнено: А; Б; В"],
  [["А"], ["А"], "Чек-лист: 1 из 1, всё выполнено"],
])("checklist %j with %j done", (checklist, done, line) => {
  expect(checklistReportLine(checklist, done)).toBe(line);
});

// Each old checklist line goes, even an indented one, and the new line always comes last.
test.each([
  [
    "Заменил фильтр\n  Чек-лист: старый\nПроверил\nЧек-лист: ещё",
    "Чек-лист: новый",
    "Заменил фильтр\nПроверил\nЧек-лист: новый",
  ],
  ["Чек-лист: старый", "Чек-лист: новый", "Чек-лист: новый"],
  [" Готово \nЧек-лист: старый", null, "Готово"],
])("report %j with the line %j", (report, line, expected) => {
  expect(withChecklistLine(report, line)).toBe(expected);
});
