/*
 * Checks the typed days of an absence and turns them into the body to send. The two problem
 * functions give the message for their field, and `absenceBody` applies the same parsing and
 * period rule.
 */
import type { AbsenceKind } from "@/model/staff/absenceKinds";
import { parseDateInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { absencePeriodProblem } from "../absenceRules";

type AbsenceTyped = Typed<"kind" | "startsOn" | "endsOn" | "comment">;

/**
 * An empty field gives no message, though `absenceBody` still refuses it.
 */
export function startProblem({ startsOn }: AbsenceTyped): string | undefined {
  return startsOn.trim() && !parseDateInput(startsOn) ? "Формат: 20.10.2026" : undefined;
}

/**
 * The period is judged once both days can be read: 20.10.2026 to 19.10.2026 puts the message about
 * the order on the end field.
 */
export function endProblem({ startsOn, endsOn }: AbsenceTyped): string | undefined {
  const [start, end] = [parseDateInput(startsOn), parseDateInput(endsOn)];
  if (endsOn.trim() && !end) return "Формат: 30.10.2026";
  return (start && end && absencePeriodProblem(start, end)?.message) || undefined;
}

/** What is sent, or nothing while the days can't be. */
export function absenceBody(typed: AbsenceTyped) {
  const [startsOn, endsOn] = [parseDateInput(typed.startsOn), parseDateInput(typed.endsOn)];
  if (!startsOn || !endsOn || absencePeriodProblem(startsOn, endsOn)) return null;
  return { kind: typed.kind as AbsenceKind, startsOn, endsOn, comment: typed.comment.trim() };
}
export type AbsenceBody = NonNullable<ReturnType<typeof absenceBody>>;
