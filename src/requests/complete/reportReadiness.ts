import {
  type ControlResult,
  controlKey,
  controlResultsFrom,
  missingControlMaterial,
  type RequestControlStep,
  requestControlSteps,
} from "@/model/requests/controlSteps";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { missingRequiredPhotos, type PhotoKind } from "@/model/requests/requestPhotos";
import { measurementNumber } from "@/model/requests/tolerances";
import type { QueuedPhoto } from "@/sync/uploadQueue";
import { isPartTouched } from "./partRows";
import { validateCompleteForm } from "./reportChecks";
import type { ControlDraftEntry } from "./reportDraft";
import { completeFormOf, type TypedReport } from "./typedReport";

type ControlDrafts = Readonly<Record<string, ControlDraftEntry>>;

/** The control steps' results. A reason typed before the material was there says nothing any more. */
export function controlResultsOf(
  steps: readonly RequestControlStep[],
  drafts: ControlDrafts,
): ControlResult[] {
  const isMissing = new Map(
    steps.map((step) => [controlKey(step), missingControlMaterial(step, drafts[controlKey(step)])]),
  );
  return controlResultsFrom(steps, drafts).map(({ reason, ...result }) =>
    reason && isMissing.get(controlKey(result)) ? { ...result, reason } : result,
  );
}

export const isUnreadable = (measurement: string | undefined): boolean =>
  !!measurement?.trim() && measurementNumber(measurement) === null;

/** What each control step still lacks of its material, unless there is a reason for that. */
export function controlProblems(steps: readonly RequestControlStep[], drafts: ControlDrafts): string[] {
  return steps.flatMap((step) => {
    const entry = drafts[controlKey(step)];
    if (step.tolerance && (isUnreadable(entry?.measurement) || isUnreadable(entry?.measurementBefore))) {
      return [`${step.step}: введите число`];
    }
    if (!missingControlMaterial(step, entry) || (entry?.reason?.trim().length ?? 0) >= 3) return [];
    const isMeasured = step.kind === "PHOTO" || !!entry?.measurement?.trim();
    return [
      `${step.step}: ${isMeasured ? "выберите фото или укажите причину" : "укажите замер или причину"}`,
    ];
  });
}

export interface Surroundings {
  request: Pick<RequestDetail, "type" | "photos" | "equipment" | "workTypes">;
  /** The request's photos that are still on the phone. */
  queued: readonly Pick<QueuedPhoto, "kind" | "status">[];
  /** Why returned works can't be handed in again yet. */
  openRemarks: string | null;
}

export const photoKinds = ({ request, queued }: Pick<Surroundings, "request" | "queued">): PhotoKind[] =>
  [...request.photos, ...queued].map(({ kind }) => kind ?? "WORK");

/** Why the form can't be sent yet. `afterPhotos`: as if the photos on the phone had already gone. */
export function problemsOf(
  typed: TypedReport,
  { request, queued, openRemarks }: Surroundings,
  afterPhotos = false,
): string[] {
  const { type, equipment, workTypes } = request;
  const kinds = photoKinds({ request, queued });
  const onPhone = afterPhotos ? [] : queued;
  const refused = onPhone.filter(({ status }) => status === "failed").length;
  return [
    ...validateCompleteForm(completeFormOf(typed, type), {
      workPhotoCount: kinds.filter((kind) => kind === "WORK").length,
      queuedPhotoCount: onPhone.length - refused,
      refusedPhotoCount: refused,
      currentEngineHours: equipment.engineHours,
      missingPhotos: missingRequiredPhotos(kinds, type, typed.parts.filter(isPartTouched).length),
    }),
    ...controlProblems(requestControlSteps(workTypes), typed.controlDraft),
    ...(openRemarks ? [openRemarks] : []),
  ];
}

/** Whether the report can go now, once the photos have gone, or not yet. */
export function readiness(typed: TypedReport, surroundings: Surroundings): "now" | "afterPhotos" | null {
  if (problemsOf(typed, surroundings, true).length > 0) return null;
  return surroundings.queued.length > 0 ? "afterPhotos" : "now";
}
