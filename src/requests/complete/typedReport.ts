import { checklistReportLine, requestChecklist, withChecklistLine } from "@/model/requests/checklists";
import type { RequestType } from "@/model/requests/requestCodes";
import type { RequestDetail, RequestWorkType } from "@/model/requests/requestDetail";
import type { SignaturePath } from "@/model/requests/signatures";
import { parseDecimal, withComma } from "@/model/text/decimals";
import type { CompleteForm } from "./buildCompletePayload";
import { partsFromRequest } from "./partRows";
import type { CompleteDraft, CompletePartRow, PickedWork, WarrantyDraft } from "./reportDraft";

/** Everything that the form holds, as typed. */
export interface TypedReport extends Required<Omit<CompleteDraft, "savedAt">> {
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

export const emptyReport = (parts: CompletePartRow[]): TypedReport => ({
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
): TypedReport {
  const empty = emptyReport(partsFromRequest(parts));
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
export function withWork(typed: TypedReport, { id, name, hours }: PickedWork): Partial<TypedReport> {
  const { report, pickedWorks } = typed;
  return {
    hours: roundedHours((parseDecimal(typed.hours) ?? 0) + hours),
    report: [report.trim(), workLine({ name, hours })].filter(Boolean).join("\n"),
    pickedWorks: pickedWorks.some((work) => work.id === id)
      ? pickedWorks
      : [...pickedWorks, { id, name, hours }],
  };
}

/** What of the form is kept on the phone. */
export function draftOf(
  { signature: _, claim, failure, ...typed }: TypedReport,
  type: RequestType,
): Omit<CompleteDraft, "savedAt"> {
  return { ...typed, ...(type === "WARRANTY" && { claim }), ...(asksFailure(type) && { failure }) };
}

export function completeFormOf(typed: TypedReport, type: RequestType): CompleteForm {
  const { report, hours, equipmentHours, parts, signerName, signature, pickedWorks, claim, failure } = typed;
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
