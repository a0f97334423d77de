/*
 * Turns the texts typed over a proposed template into the body to save, and supplies the messages
 * for what is absent or wrong. The two kinds of message are kept apart: `templateLacks` names what
 * is still empty, and the error functions judge one field's text. `templateBody` applies the same
 * limits again and gives null until they all hold, so a new rule needs both a message and a check
 * there.
 */
import { type ControlKind, controlsForChecklist, incompleteTolerance } from "@/model/requests/controlSteps";
import { EMPTY_TOLERANCE, measurementNumber, type ToleranceDraft } from "@/model/requests/tolerances";
import type { WorkTypeInput } from "@/model/templates/workTypeBodies";
import { WORK_TYPE_STEP_MAX, WORK_TYPE_STEPS_MAX } from "@/model/templates/workTypes";
import { readNumber } from "@/model/text/decimals";
import { quantityError } from "@/stock/quantityError";
import { tooShort } from "@/ui/tooShort";

/** A template drawn from a repair, as it is corrected. Kinds and tolerances stand under the texts of their steps. */
export interface RepairTemplate {
  name: string;
  hours: string;
  /** One step a line. */
  checklist: string;
  /**
   * An empty string means that no kind is chosen. Since the key is the step's text, two equal
   * steps share one kind and one tolerance.
   */
  kinds: Readonly<Record<string, ControlKind | "">>;
  tolerances: Readonly<Record<string, ToleranceDraft | undefined>>;
}

/**
 * Trims before dropping blanks, so a line of spaces is no step. Order and repeats are kept:
 * "Снять\n\n Затянуть \nСнять" gives three steps.
 */
export const checklistOf = (text: string): string[] =>
  text
    .split("\n")
    .map((step) => step.trim())
    .filter(Boolean);

const MAX_HOURS = 1000;

/**
 * Text that can't be read as a number counts as 0 here and so passes on to `quantityError`. The
 * limit itself is allowed: 1000 passes, "1000,5" does not.
 */
export const hoursError = (hours: string): string | undefined =>
  (readNumber(hours) ?? 0) > MAX_HOURS ? `Не больше ${MAX_HOURS}` : quantityError(hours);

/**
 * The count is judged after blank lines are dropped, and before the length of the steps, so only
 * one message shows at a time.
 */
export function checklistError(text: string): string | undefined {
  const steps = checklistOf(text);
  if (steps.length > WORK_TYPE_STEPS_MAX) return `Не больше ${WORK_TYPE_STEPS_MAX} шагов`;
  return steps.some((step) => step.length > WORK_TYPE_STEP_MAX)
    ? `Не больше ${WORK_TYPE_STEP_MAX} знаков в шаге`
    : undefined;
}

export const boundError = (text: string) =>
  text.trim() && measurementNumber(text) === null ? "Введите число" : undefined;

/**
 * The order is judged only when both bounds are numbers: 9 and "7,5" are refused, equal bounds
 * pass. Otherwise only the upper text is checked, as the message belongs to that field.
 */
export function upperError({ min, max }: ToleranceDraft): string | undefined {
  const [lower, upper] = [measurementNumber(min), measurementNumber(max)];
  return lower !== null && upper !== null && upper < lower ? "Меньше нижней границы" : boundError(max);
}

/** What the template still needs. What is typed and wrong is told at its field. */
export function templateLacks({ name, hours, checklist, kinds, tolerances }: RepairTemplate) {
  // Looks at emptiness alone. A bound such as "abc" is not listed here, because `boundError`
  // speaks for it.
  const openTolerance = (step: string) => {
    const { unit, min, max } = tolerances[step] ?? EMPTY_TOLERANCE;
    return [
      !unit.trim() && `единица допуска «${step}»`,
      (!min.trim() || !max.trim()) && `границы допуска «${step}»`,
    ];
  };
  // The set keeps a repeated step from being asked for twice.
  const measured = [...new Set(checklistOf(checklist))].filter((step) =>
    incompleteTolerance([step], kinds, tolerances),
  );
  return [
    tooShort(name, 2, "название шаблона"),
    !hours.trim() && "нормо-часы",
    ...measured.flatMap(openTolerance),
  ];
}

/** The proposal with what was corrected; nothing while something is wrong. */
export function templateBody(proposal: WorkTypeInput, typed: RepairTemplate): WorkTypeInput | null {
  const { name, kinds, tolerances } = typed;
  const hours = readNumber(typed.hours);
  const checklist = checklistOf(typed.checklist);
  const isRight =
    !tooShort(name, 2) &&
    !hoursError(typed.hours) &&
    !checklistError(typed.checklist) &&
    !incompleteTolerance(checklist, kinds, tolerances);
  // `!hours` refuses both null and 0, and leaves `hours` a number for the body.
  if (!isRight || !hours) return null;
  const controlSteps = controlsForChecklist(checklist, kinds, tolerances);
  // The corrected fields come after the spread so that they win over the proposal; its other
  // fields stay as they were.
  return { ...proposal, name, hours, checklist, controlSteps };
}
