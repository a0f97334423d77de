/*
 * Turns a template's content into a form whose numbers are texts, and the filled form back into
 * typed content for a trial. On the way in, each checklist step is joined with its control step by
 * name; on the way out they are split into two lists again. Reading stops at the first fault with
 * a validation error that carries a text for the user.
 */
import type { ControlKind, ControlStep } from "../requests/controlSteps";
import { readTolerance } from "../requests/readTolerance";
import {
  EMPTY_TOLERANCE,
  measurementNumber,
  plainNumber,
  type ToleranceDraft,
  toleranceDraftFrom,
} from "../requests/tolerances";
import { AppError } from "../server/errors";
import type { TemplateContent, TemplatePart } from "./templates";

// A changed template is tried on one request before it is published.

export interface PilotStep {
  name: string;
  /** Empty for a step without control. */
  kind: ControlKind | "";
  tolerance: ToleranceDraft;
}

export interface PilotPart extends Omit<TemplatePart, "article" | "quantity"> {
  article: string;
  /**
   * Kept as typed until the draft is made, so a half-written number can stand in the form.
   */
  quantity: string;
}

export interface PilotForm {
  hours: string;
  steps: PilotStep[];
  parts: PilotPart[];
}

/** What the server makes the trial version from. */
interface TemplateDraft {
  hours: number;
  checklist: string[];
  controlSteps: ControlStep[];
  parts: TemplatePart[];
}

export function emptyPilotStep(): PilotStep {
  // The tolerance is copied so that two steps never share one object with the constant.
  return { name: "", kind: "", tolerance: { ...EMPTY_TOLERANCE } };
}

export function emptyPilotPart(): PilotPart {
  return { partId: null, name: "", article: "", unit: "шт", quantity: "1" };
}

export function pilotFormFrom({
  hours,
  checklist,
  controlSteps = [],
  parts = [],
}: Pick<TemplateContent, "hours" | "checklist" | "controlSteps" | "parts">): PilotForm {
  return {
    hours: plainNumber(hours),
    steps: checklist.map((name) => {
      // The exact name is the only link between the lists. Steps of the same name all get the
      // first control step that matches.
      const control = controlSteps.find(({ step }) => step === name);
      return {
        name,
        kind: control?.kind ?? "",
        tolerance: control?.tolerance ? toleranceDraftFrom(control.tolerance) : { ...EMPTY_TOLERANCE },
      };
    }),
    parts: parts.map((part) => ({
      ...part,
      article: part.article ?? "",
      quantity: plainNumber(part.quantity),
    })),
  };
}

/**
 * Null stands for unreadable text and for zero or less alike: "1,5" gives 1.5, "0" and "час" give
 * null.
 */
function positiveNumber(text: string): number | null {
  const value = measurementNumber(text);
  return value !== null && value > 0 ? value : null;
}

function invalid(message: string): AppError {
  return new AppError("VALIDATION_ERROR", message);
}

/**
 * Returns a list so that flatMap can leave out a step without control.
 */
function controlStepFrom({ name, kind, tolerance }: PilotStep): ControlStep[] {
  if (!kind) return [];
  const step = name.trim();
  // A photo step ignores whatever its tolerance fields hold. For other kinds, three blank fields
  // mean control without a tolerance, while a single filled one makes the whole tolerance
  // required.
  const measured =
    kind !== "PHOTO" && [tolerance.unit, tolerance.min, tolerance.max].some((text) => text.trim());
  if (!measured) return [{ step, kind }];
  const read = readTolerance(tolerance);
  if (!read) throw invalid(`Укажите единицу и границы допуска для шага «${step}»`);
  return [{ step, kind, tolerance: read }];
}

function templatePartFrom(part: PilotPart): TemplatePart {
  const quantity = positiveNumber(part.quantity);
  // A partId can stand in for the name, but nothing stands in for the quantity.
  if (quantity === null || !(part.name.trim() || part.partId)) {
    throw invalid("Укажите наименование и количество каждой запчасти");
  }
  // The two keys after the spread replace the form's texts; a blank article goes back to null.
  return { ...part, article: part.article.trim() || null, quantity };
}

/** Raises the first fault of the form, as a text for the user. */
export function pilotTemplateDraft(form: PilotForm): TemplateDraft {
  // Nameless steps go before anything is checked, so a bad tolerance on one of them raises no
  // error.
  const steps = form.steps.filter(({ name }) => name.trim());
  const hours = positiveNumber(form.hours);
  if (hours === null) throw invalid("Укажите положительный норматив в часах");
  // The order decides which fault the user sees first: hours, then tolerances in step order, then
  // parts.
  const controlSteps = steps.flatMap(controlStepFrom);
  const parts = form.parts.map(templatePartFrom);
  // Trimmed just as in the control steps, because the two lists are matched by equal names.
  return { hours, checklist: steps.map(({ name }) => name.trim()), controlSteps, parts };
}
