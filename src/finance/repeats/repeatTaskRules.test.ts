/*
 * Checks the rules of the review task without any screen. One table walks a task through its
 * stages and compares the titles of the offered steps, in order. The other tests go from a task to
 * the form's texts and on to the step that is sent, including input that must give no step.
 */
import { expect, test } from "vitest";
import type { RepairRepeatTask, RepairVerification } from "./repeatRecords";
import { taskLines, taskStep, taskSteps, taskTexts } from "./repeatTaskRules";

const check: RepairVerification = {
  dueOn: "2026-08-01",
  description: "Нет ли течи",
  related: null,
  outcome: null,
  result: null,
  checkedAt: null,
};
/**
 * Done by its date alone; the outcome is still null, and the cases below put in the one they need.
 */
const checked = { ...check, checkedAt: "2026-08-01T08:00:00Z" };
const task: RepairRepeatTask = {
  version: "2026-07-01T08:00:00Z",
  assigneeId: "u",
  assigneeName: "Орлов И. В.",
  dueOn: "2026-07-10",
  description: "Почему течёт снова",
  completedAt: null,
  resolution: null,
  canComplete: false,
  canCheck: false,
  verification: null,
};
/**
 * A finished review without a check, the starting point of the later stages.
 */
const done = { ...task, completedAt: "2026-07-09T08:00:00Z" };

// Each row gives a name, the task, the right to manage and the expected titles. The outcome
// decides the last two: EFFECTIVE leaves nothing to do, INCONCLUSIVE allows a new check.
test.each<[string, RepairRepeatTask | null, boolean, string[]]>([
  ["no task", null, true, ["Назначить разбор"]],
  ["no task, for others", null, false, []],
  ["an open task", { ...task, canComplete: true }, true, ["Изменить задачу", "Завершить разбор"]],
  ["a finished review", done, true, ["Назначить проверку результата"]],
  [
    "a planned check",
    { ...done, canCheck: true, verification: check },
    true,
    ["Изменить проверку", "Записать результат проверки"],
  ],
  ["a decision that helped", { ...done, verification: { ...checked, outcome: "EFFECTIVE" } }, true, []],
  [
    "a check that left doubts",
    { ...done, verification: { ...checked, outcome: "INCONCLUSIVE" } },
    true,
    ["Назначить проверку результата"],
  ],
])("%s", (_what, now, canManage, titles) => {
  expect(taskSteps(now, canManage).map(({ title }) => title)).toEqual(titles);
});

test("a form is filled from what it changes, and sends what is whole", () => {
  // The deadline becomes text for the field and is parsed back by taskStep, so this covers the way
  // there and back.
  const typed = taskTexts("ASSIGN", task);
  expect(taskStep("ASSIGN", typed)).toEqual({
    action: "ASSIGN",
    assigneeId: "u",
    dueOn: "2026-07-10",
    description: "Почему течёт снова",
  });
  // Each change spoils a complete form in one way: a day that doesn't exist, a text with two
  // letters once trimmed, and nobody assigned.
  const incomplete = [{ dueOn: "31.02.2025" }, { text: " да " }, { assigneeId: "" }];
  expect(incomplete.map((change) => taskStep("ASSIGN", { ...typed, ...change }))).toEqual([null, null, null]);
  // Planning again starts from the check, not from the task, hence 1 August and not 10 July.
  const again = taskTexts("PLAN_CHECK", { ...done, verification: checked });
  expect(taskStep("PLAN_CHECK", again)).toMatchObject({ dueOn: "2026-08-01", description: "Нет ли течи" });
  // COMPLETE starts with an empty text although the task has a description, so there is nothing to
  // send yet.
  expect(taskStep("COMPLETE", taskTexts("COMPLETE", task))).toBeNull();
});

// The id is still in the task, but without a name it isn't put into the form, and ASSIGN can't be
// sent until somebody is chosen.
test("a task of somebody who has left must be given to another", () => {
  const left = { ...task, assigneeName: null };
  expect(taskLines(left)[0]).toBe("Разбор · Сотрудник недоступен · до 10.07.2026");
  expect(taskStep("ASSIGN", taskTexts("ASSIGN", left))).toBeNull();
});
