import { formatDateTime } from "@/model/time/dates";
import type { PendingRepairCheck } from "../operatorRecords";

/** By the steps' ids; a step without an answer is missing. */
export type CheckAnswers = Readonly<Record<string, "pass" | "fail" | undefined>>;

/** When a check that is not due yet will be. */
export function scheduledText({ target }: PendingRepairCheck): string | null {
  if (!target || target.available) return null;
  const { scheduledFor, targetHours } = target;
  const when = scheduledFor ? formatDateTime(scheduledFor) : `${targetHours} моточасов`;
  return `Контроль после ремонта назначен на ${when}.`;
}

/** The answers in the order of the steps, and what they allow: to confirm the repair, or to report the fault again. */
export function checkOutcome({ checklist = [] }: PendingRepairCheck, answers: CheckAnswers) {
  const given = checklist.map(({ id }) => ({ id, passed: answers[id] === "pass" }));
  const isAnswered = checklist.every(({ id }) => answers[id]);
  const hasFailed = given.some(({ passed }) => !passed);
  return {
    answers: given,
    isHalfAnswered: !isAnswered && checklist.some(({ id }) => answers[id]),
    mayConfirm: isAnswered && !hasFailed,
    mayRepeat: isAnswered && (hasFailed || checklist.length === 0),
  };
}
