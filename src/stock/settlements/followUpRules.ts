/*
 * Holds the rules of a follow-up task without any interface: how it reads, who may do what, what a
 * form starts with and what is sent. followUpSteps picks the action, followUpTexts fills its form
 * and followUpBody turns the typed texts into a request body, or null. The functions keep no
 * state, so the tests can call them directly.
 */
import type { SupplierFollowUpInput } from "@/model/parts/supplierReturnBodies";
import type { SupplierFollowUpTask, SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { dots } from "@/model/text/texts";
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";

/** A manager's instruction, and what came of it. */
export function taskLines(task: SupplierFollowUpTask): Line[] {
  // A finished task reads as awaiting the manager's check until approvedAt is set. Spreading a
  // false overdue adds no property, so the tone appears on a late task alone.
  const { decision, assigneeName, dueOn, overdue, result, completedAt, approvedAt, reworkComment } = task;
  return [
    { text: "Поручение руководителя", kind: "secondary" },
    decision,
    {
      text: dots(
        assigneeName ?? "Ответственный недоступен",
        `до ${formatDateInput(dueOn)}`,
        overdue && "просрочено",
      ),
      ...(overdue && { tone: "crit" }),
    },
    !!result && dots("Результат поручения", result),
    !!completedAt && (approvedAt ? "Результат принят руководителем" : "Ожидает проверки руководителя"),
    !!reworkComment && dots("Комментарий руководителя", reworkComment),
  ];
}

export type FollowUpForm = "ASSIGN" | "DONE" | "REWORK";

interface Viewer {
  userId: string;
  isManager: boolean;
}

/** What the viewer can do now; accepting a result needs no form. */
export function followUpSteps(
  { version, settlement }: SupplierReturnShipment,
  { userId, isManager }: Viewer,
) {
  const steps: { action: FollowUpForm | "APPROVE"; title: string }[] = [];
  // A change is sent with the version it was based on, so without one nothing is offered.
  if (!version || !settlement) return steps;
  const { followUp: task, completedOn, outcome } = settlement;
  // Once a result is in, the task can't be reassigned or finished again from here. The manager
  // accepts it or sends it back; the assignee gets no buttons, and after approval neither does the
  // manager.
  if (task?.completedAt) {
    if (isManager && !task.approvedAt) {
      steps.push({ action: "APPROVE", title: "Принять результат" });
      steps.push({ action: "REWORK", title: "Вернуть на доработку" });
    }
    return steps;
  }
  // A new or clarified instruction makes sense while the settlement is open and not refused. DONE
  // below doesn't ask about that, so a task already given can still be finished.
  if (isManager && !completedOn && outcome !== "REFUSED")
    steps.push({ action: "ASSIGN", title: task ? "Уточнить поручение" : "Записать решение руководителя" });
  if (task && (isManager || task.assigneeId === userId))
    steps.push({ action: "DONE", title: "Записать результат поручения" });
  return steps;
}

export type FollowUpTexts = Typed<"assigneeId" | "dueOn" | "text">;

/**
 * Just ASSIGN starts with the old decision; REWORK and DONE ask for a new text and start blank.
 */
export const followUpTexts = (
  action: FollowUpForm,
  task: SupplierFollowUpTask | undefined,
): FollowUpTexts => ({
  assigneeId: task?.assigneeId ?? "",
  dueOn: task ? formatDateInput(task.dueOn) : "",
  text: (action === "ASSIGN" && task?.decision) || "",
});

/**
 * The conditional type takes the union apart and drops the field from each member. A plain Omit on
 * the union would merge the members and lose which fields go with which action.
 */
type WithoutVersion<Input> = Input extends unknown ? Omit<Input, "previousVersion"> : never;
export type FollowUpBody = WithoutVersion<SupplierFollowUpInput>;

/** Nothing while the texts can't be sent. */
export function followUpBody(
  action: FollowUpForm,
  { assigneeId, dueOn: typedDay, text }: FollowUpTexts,
): FollowUpBody | null {
  if (tooShort(text)) return null;
  // Leaves before the day is parsed: this form shows no date, so whatever dueOn holds must not
  // block it.
  if (action === "DONE") return { action, result: text };
  const dueOn = parseDateInput(typedDay);
  if (!dueOn) return null;
  if (action === "REWORK") return { action, dueOn, comment: text };
  return assigneeId ? { action, assigneeId, dueOn, decision: text } : null;
}
