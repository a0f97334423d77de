import { checklistReportLine, requestChecklist, withChecklistLine } from "@/model/requests/checklists";
import {
  type ControlResult,
  controlKey,
  controlResultsFrom,
  missingControlMaterial,
  type RequestControlStep,
  requestControlSteps,
} from "@/model/requests/controlSteps";
import type { RequestType } from "@/model/requests/requestCodes";
import type { RequestDetail, RequestWorkType } from "@/model/requests/requestDetail";
import { missingRequiredPhotos, type PhotoKind } from "@/model/requests/requestPhotos";
import type { SignaturePath } from "@/model/requests/signatures";
import { measurementNumber } from "@/model/requests/tolerances";
import { parseDecimal, withComma } from "@/model/text/decimals";
import type {
  CompleteDraft,
  CompletePartRow,
  ControlDraftEntry,
  PickedWork,
  WarrantyDraft,
} from "../steps/completionDraft";
import { type CompleteForm, validateCompleteForm } from "./completeRules";
import { isPartTouched, partsFromRequest } from "./partRows";

/** Everything that the form holds, as typed. */
export interface Completion extends Required<Omit<CompleteDraft, "savedAt">> {
  /** Never stored: a signature is for the report that the customer has just read. */
  signature: SignaturePath | null;
}

const emptyClaim = (): WarrantyDraft => ({
  failedUnit: "",
  failureCause: "",
  failedPartSerial: "",
  failedPartBatch: "",
  failedPartNumber: "",
});

export const emptyCompletion = (parts: CompletePartRow[]): Completion => ({
  report: "",
  hours: "",
  equipmentHours: "",
  signerName: "",
  parts,
  pickedWorks: [],
  controlDraft: {},
  claim: emptyClaim(),
  failure: { failedUnit: "", failureCause: "" },
  signature: null,
});

const FAILURE_TYPES: readonly RequestType[] = ["REPAIR", "BREAKDOWN", "DIAGNOSTICS"];
export const asksFailure = (type: RequestType): boolean => FAILURE_TYPES.includes(type);

const roundedHours = (hours: number) => withComma(Math.round(hours * 100) / 100);
const workLine = ({ name, hours }: Pick<PickedWork, "name" | "hours">) => `${name} — ${withComma(hours)} ч`;

type Planned = Pick<RequestDetail, "parts"> & {
  workTypes: readonly Pick<RequestWorkType, "id" | "name" | "hours" | "checklist">[];
};

/** What the form opens with: the draft, or else what the request has planned. */
export function firstFill(
  { parts, workTypes }: Planned,
  draft: CompleteDraft | null,
  marks: readonly string[],
): Completion {
  const empty = emptyCompletion(partsFromRequest(parts));
  const checklistLine = checklistReportLine(requestChecklist(workTypes), marks);
  if (draft) {
    const { savedAt: _, controlDraft = {}, claim = empty.claim, failure = empty.failure, ...typed } = draft;
    const report = checklistLine ? withChecklistLine(draft.report, checklistLine) : draft.report;
    return { ...empty, ...typed, controlDraft, claim, failure, report };
  }
  if (workTypes.length === 0) return empty;
  return {
    ...empty,
    pickedWorks: workTypes.map(({ id, name, hours }) => ({ id, name, hours })),
    hours: roundedHours(workTypes.reduce((sum, { hours }) => sum + hours, 0)),
    report: withChecklistLine(workTypes.map(workLine).join("\n"), checklistLine),
  };
}

/** A standard work adds its hours and its line to the report each time, and itself once. */
export function withWork(completion: Completion, { id, name, hours }: PickedWork): Partial<Completion> {
  const { report, pickedWorks } = completion;
  return {
    hours: roundedHours((parseDecimal(completion.hours) ?? 0) + hours),
    report: [report.trim(), workLine({ name, hours })].filter(Boolean).join("\n"),
    pickedWorks: pickedWorks.some((work) => work.id === id)
      ? pickedWorks
      : [...pickedWorks, { id, name, hours }],
  };
}

/** What of the form is kept on the phone. */
export function draftOf(
  { signature: _, claim, failure, ...typed }: Completion,
  type: RequestType,
): Omit<CompleteDraft, "savedAt"> {
  return { ...typed, ...(type === "WARRANTY" && { claim }), ...(asksFailure(type) && { failure }) };
}

export function completeFormOf(completion: Completion, type: RequestType): CompleteForm {
  const { report, hours, equipmentHours, parts, signerName, signature, pickedWorks, claim, failure } =
    completion;
  return {
    report,
    hours,
    equipmentHours,
    parts,
    signature: { signerName, path: signature },
    workTypeIds: pickedWorks.map(({ id }) => id),
    ...(type === "WARRANTY" && { claim }),
    ...(asksFailure(type) && { failure }),
  };
}

const UNITS_SUGGESTED = 6;

/** Of the units that have failed on this machine, those that the typed text may mean. */
export function suggestedUnits(known: readonly string[], typed: string): string[] {
  const text = typed.trim().toLowerCase();
  return known
    .filter((unit) => unit !== typed && unit.toLowerCase().includes(text))
    .slice(0, UNITS_SUGGESTED);
}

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
  completion: Completion,
  { request, queued }: Pick<Surroundings, "request" | "queued">,
  afterPhotos = false,
): string[] {
  const { type, photos, equipment } = request;
  return validateCompleteForm(completeFormOf(completion, type), {
    serverPhotoCount: photos.filter(isWork).length + (afterPhotos ? queued.filter(isWork).length : 0),
    queuedPhotoCount: afterPhotos ? 0 : queued.length,
    currentEngineHours: equipment.engineHours,
    missingPhotos: missingRequiredPhotos(
      photoKinds({ request, queued }),
      type,
      completion.parts.filter(isPartTouched).length,
    ),
  });
}

/** Whether the report can go now, once the photos have gone, or not yet. */
export function readiness(completion: Completion, surroundings: Surroundings): "now" | "afterPhotos" | null {
  const { request, queued, hasOpenRemarks } = surroundings;
  const steps = requestControlSteps(request.workTypes);
  if (hasOpenRemarks || !controlsComplete(steps, completion.controlDraft)) return null;
  if (problemsOf(completion, surroundings, queued.length > 0).length > 0) return null;
  return queued.length > 0 ? "afterPhotos" : "now";
}
