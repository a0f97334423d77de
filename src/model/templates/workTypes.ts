import { plainNumber } from "../requests/tolerances";

/** Checklist steps of one work type, and its control steps. */
export const WORK_TYPE_STEPS_MAX = 30;
/** Characters of one step. */
export const WORK_TYPE_STEP_MAX = 300;
export const WORK_TYPE_PARTS_MAX = 50;
/** The fewest closed repairs from which the platform tells a work's usual hours. */
export const WORK_TYPE_FACT_MIN = 3;

/** Whether a work type for these models suits a machine, given as its maker and model. */
export function workTypeFits(models: readonly string[], machine: string): boolean {
  const text = machine.toLowerCase();
  return models.length === 0 || models.some((model) => text.includes(model.toLowerCase()));
}

/** The templates to offer for a machine, those made for its model first. */
export function templatesForMachine<W extends { name: string; isActive: boolean; models: readonly string[] }>(
  workTypes: readonly W[],
  machine: string,
): W[] {
  return workTypes
    .filter(({ isActive, models }) => isActive && workTypeFits(models, machine))
    .sort(
      (a, b) =>
        Number(a.models.length === 0) - Number(b.models.length === 0) || a.name.localeCompare(b.name, "ru"),
    );
}

/** The title and description that a template gives a new request. */
export function templateRequestText(template: {
  name: string;
  hours: number;
  checklist: readonly string[];
}): { title: string; description: string } {
  const { name, hours, checklist } = template;
  const norm = `${name}. Норматив — ${plainNumber(hours).replace(".", ",")} н·ч.`;
  const steps = checklist.length > 0 ? `\nЧек-лист: ${checklist.join("; ")}.` : "";
  return { title: name, description: norm + steps };
}

/** Parts from the company's catalog, and those it has no entry for. */
export function splitTemplateParts<P extends { partId: string | null; quantity: number }>(
  parts: readonly P[],
): { catalog: { partId: string; quantity: number }[]; missing: P[] } {
  return {
    catalog: parts.flatMap(({ partId, quantity }) => (partId ? [{ partId, quantity }] : [])),
    missing: parts.filter(({ partId }) => !partId),
  };
}

export function missingPartsText(parts: readonly { name: string; article: string | null }[]): string {
  return parts.map(({ name, article }) => (article ? `${name} (${article})` : name)).join(", ");
}
