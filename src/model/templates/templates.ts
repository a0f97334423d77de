import { z } from "zod";
import { CONTROL_LABELS, controlStepsSchema } from "../requests/controlSteps";
import { plainNumber, toleranceText } from "../requests/tolerances";
import { uuid } from "../server/fields";
import { permitTitlesSchema } from "../staff/permits";
import { dots } from "../text/texts";

const templatePartSchema = z.object({
  partId: uuid.nullable(),
  article: z.string().nullable(),
  name: z.string(),
  unit: z.string(),
  quantity: z.number().positive(),
});
export type TemplatePart = z.infer<typeof templatePartSchema>;

/** A work type frozen on a request. */
export const requestTemplateSnapshotSchema = z.strictObject({
  requiredPermits: permitTitlesSchema.optional(),
  id: uuid,
  name: z.string(),
  hours: z.number().nonnegative(),
  checklist: z.array(z.string()),
  controlSteps: controlStepsSchema,
  version: z.int().positive(),
  parts: z.array(templatePartSchema),
});
export type RequestTemplateSnapshot = z.infer<typeof requestTemplateSnapshotSchema>;

/** A work type as the company keeps it now. */
export const workTypeDtoSchema = requestTemplateSnapshotSchema.omit({ version: true }).extend({
  /** The machine models that it fits; none: every machine. */
  models: z.array(z.string()),
  isActive: z.boolean(),
  /** What such works really take on average, where the platform knows it. */
  factHours: z.number().nullish(),
});
export type WorkType = z.infer<typeof workTypeDtoSchema>;

/** A template's content. A request's copy may lack the permits, control steps and parts. */
export type TemplateContent = Pick<RequestTemplateSnapshot, "name" | "hours" | "checklist"> &
  Partial<Pick<RequestTemplateSnapshot, "requiredPermits" | "controlSteps" | "parts">>;

const COMPARED: readonly { label: string; text: (template: TemplateContent) => string }[] = [
  { label: "Название", text: ({ name }) => name },
  { label: "Нормо-часы", text: ({ hours }) => plainNumber(hours) },
  { label: "Допуски к выезду", text: ({ requiredPermits = [] }) => requiredPermits.join(" · ") },
  { label: "Чек-лист", text: ({ checklist }) => checklist.join(" · ") },
  {
    label: "Контроль и допуски",
    text: ({ controlSteps = [] }) =>
      controlSteps
        .map(({ step, kind, tolerance }) =>
          dots(step, CONTROL_LABELS[kind], tolerance && toleranceText(tolerance)),
        )
        .join(" | "),
  },
  {
    label: "Запчасти по шаблону",
    text: ({ parts = [] }) =>
      parts
        .map(({ article, name, quantity, unit }) => dots(article, name, `${plainNumber(quantity)} ${unit}`))
        .join(" | "),
  },
];

/** What changes when a request goes from its copy of a template to the newest version. */
export function templateVersionChanges(
  current: TemplateContent,
  latest: TemplateContent,
): { label: string; before: string; after: string }[] {
  return COMPARED.map(({ label, text }) => ({ label, before: text(current), after: text(latest) })).filter(
    ({ before, after }) => before !== after,
  );
}
