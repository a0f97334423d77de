import { type ControlKind, controlsForChecklist, incompleteTolerance } from "@/model/requests/controlSteps";
import type { ToleranceDraft } from "@/model/requests/tolerances";
import type { WorkTypeInput } from "@/model/templates/workTypeBodies";
import { WORK_TYPE_STEP_MAX, WORK_TYPE_STEPS_MAX } from "@/model/templates/workTypes";
import { readNumber } from "@/model/text/decimals";

/** A template drawn from a repair, as it is corrected. Kinds and tolerances stand under the texts of their steps. */
export interface RepairTemplate {
  name: string;
  hours: string;
  /** One step a line. */
  checklist: string;
  kinds: Readonly<Record<string, ControlKind | "">>;
  tolerances: Readonly<Record<string, ToleranceDraft | undefined>>;
}

export const checklistOf = (text: string): string[] =>
  text
    .split("\n")
    .map((step) => step.trim())
    .filter(Boolean);

/** The proposal with what was corrected; nothing while something is wrong. */
export function templateBody(proposal: WorkTypeInput, typed: RepairTemplate): WorkTypeInput | null {
  const { name, kinds, tolerances } = typed;
  const hours = readNumber(typed.hours) ?? 0;
  const checklist = checklistOf(typed.checklist);
  const isRight =
    name.trim().length >= 2 &&
    hours > 0 &&
    hours <= 1000 &&
    checklist.length <= WORK_TYPE_STEPS_MAX &&
    checklist.every((step) => step.length <= WORK_TYPE_STEP_MAX) &&
    !incompleteTolerance(checklist, kinds, tolerances);
  if (!isRight) return null;
  const controlSteps = controlsForChecklist(checklist, kinds, tolerances);
  return { ...proposal, name, hours, checklist, controlSteps };
}
