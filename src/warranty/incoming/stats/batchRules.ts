/*
 * Turns batch signals and their checks into lines to show, and typed forms into the steps that
 * change a check. `assignment` and `finding` give null while the input can't be sent. `shows`
 * later holds a step against the check as it was read, so a field added to a step needs its
 * comparison there too.
 */
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { parseDateInput } from "@/model/time/dateInput";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { tooShort } from "@/ui/tooShort";
import type { BatchInvestigation, BatchInvestigationItem, BatchSignal } from "./defectStats";

export type BatchStep =
  | { action: "ASSIGN"; assigneeId: string; dueOn: string }
  | { action: "FINISH"; cause: string; decision: string };

/** `dash` stands between the first and the last day. */
export const signalLines = (signal: BatchSignal, dash = "–"): Line[] => [
  dots(signal.brand, signal.batch),
  `${signal.unit} · случаев ${formatNumber(signal.cases)}`,
  { text: `${formatDate(signal.from)} ${dash} ${formatDate(signal.to)}`, kind: "caption" },
];

/**
 * Finished comes first, so a check that was finished late reads "Завершена", not "Просрочена".
 */
const stateOf = ({ finishedAt, overdue }: BatchInvestigation) =>
  finishedAt ? "Завершена" : overdue ? "Просрочена" : "Проверяется";

/**
 * Three lines without an investigation, six entries with one: cause and decision keep their places
 * as null until they are known.
 */
export function investigationLines({ investigation, ...signal }: BatchInvestigationItem): Line[] {
  if (!investigation) return signalLines(signal, "—");
  const { assigneeName, dueOn, overdue, cause, decision } = investigation;
  return [
    ...signalLines(signal, "—"),
    {
      text: `${dots(stateOf(investigation), assigneeName)} · срок ${formatIsoDate(dueOn)}`,
      tone: overdue ? "crit" : undefined,
    },
    cause && `Причина · ${cause}`,
    decision && `Решение · ${decision}`,
  ];
}

/**
 * Typed "1.3.2026" goes out as "2026-03-01". Null covers both a missing assignee and a day that
 * can't be read.
 */
export function assignment({ assigneeId, dueOn }: Typed<"assigneeId" | "dueOn">): BatchStep | null {
  const day = parseDateInput(dueOn);
  return assigneeId && day ? { action: "ASSIGN", assigneeId, dueOn: day } : null;
}

/**
 * The texts go out as typed, outer spaces included, which is why `shows` trims them before it
 * compares.
 */
export const finding = ({ cause, decision }: Typed<"cause" | "decision">): BatchStep | null =>
  !tooShort(cause) && !tooShort(decision) ? { action: "FINISH", cause, decision } : null;

/** Whether the check is as the step leaves it. Who was assigned may have finished since. */
export function shows(check: BatchInvestigation | null, step: BatchStep): boolean {
  if (!check) return false;
  return step.action === "ASSIGN"
    ? check.assigneeId === step.assigneeId && check.dueOn === step.dueOn
    : !!check.finishedAt && check.cause === step.cause.trim() && check.decision === step.decision.trim();
}
