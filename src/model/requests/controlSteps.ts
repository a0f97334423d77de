import { z } from "zod";
import { uuid } from "../server/fields";
import { WORK_TYPE_STEP_MAX, WORK_TYPE_STEPS_MAX } from "../templates/workTypes";
import { type CodeOf, codes } from "../text/codes";
import { readTolerance, toleranceSchema } from "./readTolerance";
import { type ToleranceDraft, toleranceDraftFrom } from "./tolerances";

const controlKinds = codes({
  MEASUREMENT: "Замер",
  PHOTO: "Фото",
  BOTH: "Замер и фото",
});
/** What a control step demands of the engineer. */
export const CONTROL_KINDS = controlKinds.codes;
export const CONTROL_LABELS = controlKinds.labels;
export type ControlKind = CodeOf<typeof CONTROL_KINDS>;

const stepText = z.string().trim().min(1).max(WORK_TYPE_STEP_MAX);

const controlStepSchema = z
  .object({ step: stepText, kind: z.enum(CONTROL_KINDS), tolerance: toleranceSchema.optional() })
  .refine(({ kind, tolerance }) => kind !== "PHOTO" || !tolerance, {
    path: ["tolerance"],
    error: "Допуск применяется к замеру",
  });
export type ControlStep = z.infer<typeof controlStepSchema>;

export const controlStepsSchema = z
  .array(controlStepSchema)
  .max(WORK_TYPE_STEPS_MAX)
  .refine(
    (steps) => new Set(steps.map(({ step }) => step)).size === steps.length,
    "Контрольный шаг повторяется",
  );

const measurementText = z.string().trim().min(1).max(200);

const controlResultSchema = z.object({
  workTypeId: uuid,
  step: stepText,
  /** As typed, after the work and before it. */
  measurement: measurementText.optional(),
  measurementBefore: measurementText.optional(),
  photoId: uuid.optional(),
  /** Why a demanded measurement or photo is missing. */
  reason: z.string().trim().min(3).max(700).optional(),
});
export type ControlResult = z.infer<typeof controlResultSchema>;

const CONTROL_RESULTS_MAX = 20 * WORK_TYPE_STEPS_MAX;
export const controlResultsSchema = z.array(controlResultSchema).max(CONTROL_RESULTS_MAX);

/** The results as the server keeps them, judged by the tolerance of their time. */
export const storedControlResultsSchema = z
  .array(
    controlResultSchema.extend({
      tolerance: toleranceSchema.optional(),
      outsideTolerance: z.boolean().optional(),
      beforeOutsideTolerance: z.boolean().optional(),
    }),
  )
  .max(CONTROL_RESULTS_MAX);

/** A control step together with the work type on the request that it belongs to. */
export type RequestControlStep = ControlStep & { workTypeId: string };

/** What the completion form holds for one control step. */
export type ControlDraft = Partial<Omit<ControlResult, "workTypeId" | "step">>;

/** Names a control step of a request. Saved completion drafts use it, so its form must not change. */
export function controlKey({ workTypeId, step }: Pick<ControlResult, "workTypeId" | "step">): string {
  return JSON.stringify([workTypeId, step]);
}

export function requestControlSteps(
  workTypes: readonly { id: string; controlSteps?: readonly ControlStep[] }[],
): RequestControlStep[] {
  return workTypes.flatMap(({ id, controlSteps = [] }) =>
    controlSteps.map((step) => ({ ...step, workTypeId: id })),
  );
}

export function missingControlMaterial(
  { kind }: Pick<ControlStep, "kind">,
  result: ControlDraft | null | undefined,
): boolean {
  return (kind !== "PHOTO" && !result?.measurement?.trim()) || (kind !== "MEASUREMENT" && !result?.photoId);
}

/** One result per control step, without the fields that were left blank. */
export function controlResultsFrom(
  steps: readonly Pick<ControlResult, "workTypeId" | "step">[],
  drafts: Readonly<Record<string, ControlDraft>>,
): ControlResult[] {
  return steps.map(({ workTypeId, step }) => {
    const result: ControlResult = { workTypeId, step };
    const draft = drafts[controlKey(result)];
    for (const field of ["measurement", "measurementBefore", "photoId", "reason"] as const) {
      const text = draft?.[field]?.trim();
      if (text) result[field] = text;
    }
    return result;
  });
}

// The template form keeps the kinds and the typed tolerances of its steps in maps by the step's text.
type KindsByStep = Readonly<Record<string, ControlKind | "" | undefined>>;
type TolerancesByStep = Readonly<Record<string, ToleranceDraft | undefined>>;

export function toleranceDrafts(controlSteps: readonly ControlStep[]): Record<string, ToleranceDraft> {
  return Object.fromEntries(
    controlSteps.flatMap(({ step, tolerance }) => (tolerance ? [[step, toleranceDraftFrom(tolerance)]] : [])),
  );
}

export function controlsForChecklist(
  steps: readonly string[],
  kinds: KindsByStep,
  drafts: TolerancesByStep = {},
): ControlStep[] {
  return [...new Set(steps)].flatMap((step) => {
    const kind = kinds[step];
    if (!kind) return [];
    const tolerance = kind === "PHOTO" ? null : readTolerance(drafts[step]);
    return [{ step, kind, ...(tolerance && { tolerance }) }];
  });
}

/** A measured step has a tolerance that cannot be read, so the template must not be saved yet. */
export function incompleteTolerance(
  steps: readonly string[],
  kinds: KindsByStep,
  drafts: TolerancesByStep,
): boolean {
  return steps.some((step) => {
    const kind = kinds[step];
    return !!kind && kind !== "PHOTO" && !!drafts[step] && !readTolerance(drafts[step]);
  });
}
