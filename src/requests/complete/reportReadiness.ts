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

/** Whether every control step has what it demands, or the reason why not. */
export function controlsComplete(steps: readonly RequestControlStep[], drafts: ControlDrafts): boolean {
  return steps.every((step) => {
    const entry = drafts[controlKey(step)];
    if (step.tolerance && (isUnreadable(entry?.measurement) || isUnreadable(entry?.measurementBefore))) {
      return false;
    }
    return !missingControlMaterial(step, entry) || (entry?.reason?.trim().length ?? 0) >= 3;
  });
}

export interface Surroundings {
  request: Pick<RequestDetail, "type" | "photos" | "equipment" | "workTypes">;
  /** The request's photos that are still on the phone. */
  queued: readonly { kind?: PhotoKind }[];
  /** Remarks on the returned works still need an answer. */
  hasOpenRemarks: boolean;
}

export const photoKinds = ({ request, queued }: Pick<Surroundings, "request" | "queued">): PhotoKind[] =>
  [...request.photos, ...queued].map(({ kind }) => kind ?? "WORK");

const isWork = ({ kind }: { kind?: PhotoKind }) => (kind ?? "WORK") === "WORK";

/** Why the form can't be sent yet. `afterPhotos`: as if the photos on the phone had already gone. */
export function problemsOf(
  typed: TypedReport,
  { request, queued }: Pick<Surroundings, "request" | "queued">,
  afterPhotos = false,
): string[] {
  const { type, photos, equipment } = request;
  return validateCompleteForm(completeFormOf(typed, type), {
    serverPhotoCount: photos.filter(isWork).length + (afterPhotos ? queued.filter(isWork).length : 0),
    queuedPhotoCount: afterPhotos ? 0 : queued.length,
    currentEngineHours: equipment.engineHours,
    missingPhotos: missingRequiredPhotos(
      photoKinds({ request, queued }),
      type,
      typed.parts.filter(isPartTouched).length,
    ),
  });
}

/** Whether the report can go now, once the photos have gone, or not yet. */
export function readiness(typed: TypedReport, surroundings: Surroundings): "now" | "afterPhotos" | null {
  const { request, queued, hasOpenRemarks } = surroundings;
  const steps = requestControlSteps(request.workTypes);
  if (hasOpenRemarks || !controlsComplete(steps, typed.controlDraft)) return null;
  if (problemsOf(typed, surroundings, queued.length > 0).length > 0) return null;
  return queued.length > 0 ? "afterPhotos" : "now";
}
