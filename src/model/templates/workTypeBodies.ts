import { z } from "zod";
import { controlStepsSchema } from "../requests/controlSteps";
import { fromText, optionalText } from "../server/bodyFields";
import { uuid } from "../server/fields";
import { permitTitlesSchema } from "../staff/permits";
import { requestTemplateSnapshotSchema } from "./templates";
import { WORK_TYPE_PARTS_MAX, WORK_TYPE_STEP_MAX, WORK_TYPE_STEPS_MAX } from "./workTypes";

const DEFAULT_UNIT = "шт";

const hours = fromText(z.number("Нормо-часы — числом").positive("Больше нуля").max(1000, "Не больше 1000 ч"));

/** Blank lines of the typed list don't count. */
const checklist = z
  .array(z.string().trim().max(WORK_TYPE_STEP_MAX, `Шаг — не больше ${WORK_TYPE_STEP_MAX} символов`))
  .transform((steps) => steps.filter(Boolean))
  .pipe(z.array(z.string()).max(WORK_TYPE_STEPS_MAX, `Не больше ${WORK_TYPE_STEPS_MAX} шагов`));

const parts = z
  .array(
    z.object({
      partId: uuid.nullable().default(null),
      article: optionalText(100),
      name: z.string().trim().max(200).default(""),
      unit: z
        .string()
        .trim()
        .max(20)
        .default(DEFAULT_UNIT)
        .transform((unit) => unit || DEFAULT_UNIT),
      quantity: fromText(z.number().positive("Количество больше нуля").max(1_000_000)),
    }),
  )
  .max(WORK_TYPE_PARTS_MAX, `Не больше ${WORK_TYPE_PARTS_MAX} запчастей`)
  .superRefine((lines, context) => {
    const refuse = (path: (string | number)[], message: string) =>
      context.addIssue({ code: "custom", path, message });
    for (const [index, { partId, name }] of lines.entries())
      if (!partId && !name) refuse([index, "name"], "Наименование или позиция справочника");
    const known = lines.flatMap(({ partId }) => partId ?? []);
    if (new Set(known).size < known.length) refuse([], "Позиция справочника повторяется");
  });

const content = {
  hours,
  checklist: checklist.optional(),
  controlSteps: controlStepsSchema.optional(),
  parts: parts.optional(),
};

/** A repair that the company does the same way each time. */
export const workTypeSchema = z.object({
  name: z.string().trim().min(2, "Назовите работу").max(200),
  ...content,
  /** The machine models that it fits; none: every machine. */
  models: z
    .array(z.string().trim().min(1).max(60))
    .max(30)
    .default([])
    .transform((models) => [...new Set(models)]),
  isActive: z.boolean().optional(),
  requiredPermits: permitTitlesSchema.optional(),
});
export type WorkTypeInput = z.input<typeof workTypeSchema>;

/** The whole work type, or its permits alone. */
export const workTypeUpdateSchema = z.union([
  z.strictObject({ requiredPermits: permitTitlesSchema }),
  workTypeSchema,
]);

const version = z.int().min(1);

/** Puts a newer version of a work type on a request. */
export const applyRequestTemplateSchema = z.object({ workTypeId: uuid, version });

// A changed version is tried on one request before new ones get it.

const trial = { requestId: uuid, version };

export const startTemplatePilotSchema = z.object({ ...trial, draft: z.object(content) });

/** Publishes the version that was tried, or gives it up. */
export const finishTemplatePilotSchema = z.object(trial);

export const storedTemplatePilotSchema = z.object({
  requestId: uuid,
  previous: requestTemplateSnapshotSchema,
  snapshot: requestTemplateSnapshotSchema,
  discarded: z.boolean().default(false),
});
