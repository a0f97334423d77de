/*
 * Holds the rules of a review task apart from its screens: the lines that describe it, the steps
 * it allows, the texts a form starts with, the body a form sends and the proof that it was kept. A
 * task goes from assignment to a resolution, then to a planned check and its result, and an
 * inconclusive result leads back to planning. taskTexts and taskStep are two halves of one path:
 * the first fills the form from the task, the second turns the form into a step.
 */
import { hasKept } from "@/core/taken";
import type { RepairRepeatTaskInput } from "@/model/finance/repeatBodies";
import {
  REPAIR_REPEAT_WARRANTY_LABELS,
  REPAIR_VERIFICATION_LABELS,
  type RepairVerificationOutcome,
} from "@/model/finance/repeatCodes";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { Line } from "@/ui/Lines";
import type { RepairRepeatTask, RepairVerification, RepeatReportRow } from "./repeatRecords";

export const rowLines = ({ machine, unit, days, warranty }: RepeatReportRow): Line[] => [
  dots(machine, unit),
  {
    text: dots("Полных дней до повтора", `${days}`, REPAIR_REPEAT_WARRANTY_LABELS[warranty]),
    kind: "caption",
  },
];

export function taskLines(task: RepairRepeatTask): Line[] {
  const { assigneeName, dueOn, completedAt, description, resolution } = task;
  // A missing name means that the assignee has left; the line still says so, since the task stays
  // with that id.
  const who = assigneeName ?? "Сотрудник недоступен";
  return [
    dots("Разбор", who, `до ${formatDateInput(dueOn)}`, completedAt && "завершён"),
    { text: description, kind: "secondary" },
    resolution && dots("Решение", resolution),
  ];
}

export const checkLines = ({ dueOn, description }: RepairVerification): Line[] => [
  dots("Проверка результата", `до ${formatDateInput(dueOn)}`),
  { text: description, kind: "secondary" },
];

/**
 * Before the check is done both entries are null, which Line allows, so callers need no condition
 * of their own.
 */
export const outcomeLines = ({ outcome, result }: RepairVerification): Line[] => [
  outcome && REPAIR_VERIFICATION_LABELS[outcome],
  result && { text: result, kind: "secondary" },
];

export type TaskAction = RepairRepeatTaskInput["action"];

/** The steps that the user can take now, by the titles of their buttons. */
export function taskSteps(
  task: RepairRepeatTask | null,
  canManage: boolean,
): { title: string; action: TaskAction }[] {
  // Without a task the only possible step is to assign one, and only a manager can.
  if (!task) return canManage ? [{ title: "Назначить разбор", action: "ASSIGN" }] : [];
  const { completedAt, verification, canComplete, canCheck } = task;
  // A check without checkedAt is still ahead. It can be edited, but no second one can be planned
  // beside it.
  const isPlanned = !!verification && !verification.checkedAt;
  // A new check is due when there is none, or when the last one was done and left doubts. Any
  // other outcome of a done check ends the chain.
  const isToPlan = !verification || (!isPlanned && verification.outcome === "INCONCLUSIVE");
  // The order here is the order of the buttons. The two PLAN_CHECK entries exclude each other, so
  // the user sees either planning or editing.
  const steps: { title: string; action: TaskAction; when: boolean }[] = [
    { title: "Изменить задачу", action: "ASSIGN", when: canManage && !completedAt },
    { title: "Завершить разбор", action: "COMPLETE", when: canComplete },
    {
      title: "Назначить проверку результата",
      action: "PLAN_CHECK",
      when: canManage && !!completedAt && isToPlan,
    },
    { title: "Изменить проверку", action: "PLAN_CHECK", when: canManage && !!completedAt && isPlanned },
    { title: "Записать результат проверки", action: "CHECK_RESULT", when: canCheck },
  ];
  return steps.filter(({ when }) => when);
}

/** What each step asks for. */
export const TASK_FORMS: Record<
  TaskAction,
  { day?: string; text: string; most: number; save: "Сохранить разбор" | "Сохранить проверку" }
> = {
  ASSIGN: { day: "Срок разбора", text: "Что нужно разобрать", most: 1000, save: "Сохранить разбор" },
  COMPLETE: { text: "Итоговое решение", most: 1500, save: "Сохранить разбор" },
  PLAN_CHECK: { day: "Срок проверки", text: "Что проверить", most: 1000, save: "Сохранить проверку" },
  CHECK_RESULT: { text: "Что показала проверка", most: 1500, save: "Сохранить проверку" },
};

/**
 * One shape for all four forms; each form shows only some of the fields and taskStep ignores the
 * rest.
 */
interface TaskTexts {
  assigneeId: string;
  dueOn: string;
  text: string;
  relatedNumber: string;
  outcome: string;
}

export function taskTexts(action: TaskAction, task: RepairRepeatTask | null): TaskTexts {
  // Only ASSIGN and PLAN_CHECK edit something that exists, so they start from the task or its
  // check. The other two start with an empty date and text.
  const known = action === "ASSIGN" ? task : action === "PLAN_CHECK" ? task?.verification : null;
  return {
    // Who has left can't be named again.
    assigneeId: task?.assigneeName ? task.assigneeId : "",
    dueOn: known ? formatDateInput(known.dueOn) : "",
    text: known?.description ?? "",
    relatedNumber: task?.verification?.related?.number ?? "",
    outcome: "EFFECTIVE" satisfies RepairVerificationOutcome,
  };
}

export const TEXT_MIN = 3;

/** What the form sends; the version of the task goes along with it. */
export type TaskStep = WithoutPair<RepairRepeatTaskInput>;
/**
 * The conditional type applies Omit to each member of the union in turn. Omit on the whole union
 * would keep only the fields common to all actions.
 */
type WithoutPair<Input> = Input extends unknown ? Omit<Input, "previousId" | "previousVersion"> : never;

export function taskStep(action: TaskAction, typed: TaskTexts): TaskStep | null {
  const { assigneeId, text, relatedNumber, outcome } = typed;
  // Measured after trimming, so " да " counts as two characters and is refused.
  if (text.trim().length < TEXT_MIN) return null;
  // This and the next action return before the date is parsed: their forms have no date field, and
  // the empty dueOn would otherwise turn them into null.
  if (action === "COMPLETE") return { action, resolution: text };
  if (action === "CHECK_RESULT")
    return { action, outcome: outcome as RepairVerificationOutcome, result: text };
  const dueOn = parseDateInput(typed.dueOn);
  // A deadline that can't be parsed, such as 31.02.2025, gives no step.
  if (!dueOn) return null;
  if (action === "PLAN_CHECK") return { action, dueOn, description: text, relatedNumber };
  return assigneeId ? { action, assigneeId, dueOn, description: text } : null;
}

/** Whether the task shows that the step was taken. */
export function isTaken({ action, ...sent }: TaskStep, task: RepairRepeatTask): boolean {
  // The fields of these two actions have the same names on the task itself, so they can be
  // compared directly.
  if (action === "ASSIGN" || action === "COMPLETE") return hasKept(task, sent);
  const check = task.verification;
  // A new plan must also be unchecked. Otherwise a finished check with the same day and text would
  // pass for the new one. For CHECK_RESULT this is false, and spreading false adds nothing.
  const planned = action === "PLAN_CHECK" && { checkedAt: null };
  // The report nests the number of the related repair while the step sends it flat, so it is
  // lifted to the step's name before comparing.
  return hasKept({ ...check, relatedNumber: check?.related?.number }, { ...sent, ...planned });
}
