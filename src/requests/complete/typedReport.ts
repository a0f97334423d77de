import { hasKept } from "@/core/taken";
import type { StockCustodyRow } from "@/model/parts/requestStockBodies";
import { checklistReportLine, requestChecklist, withChecklistLine } from "@/model/requests/checklists";
import type { RequestType } from "@/model/requests/requestCodes";
import type { RequestDetail, RequestWorkType } from "@/model/requests/requestDetail";
import type { SignaturePath } from "@/model/requests/signatures";
import { withUnseenParts } from "@/model/requests/unseenParts";
import { parseDecimal, withComma } from "@/model/text/decimals";
import type { CompleteForm } from "./buildCompletePayload";
import { followingRequest, partsFromRequest, withoutEmpty } from "./partRows";
import {
  type CompleteDraft,
  type CompletePartRow,
  draftHasContent,
  type PickedWork,
  type WarrantyDraft,
} from "./reportDraft";

/** Everything that the form holds, as typed. */
export interface TypedReport
  extends Required<Omit<CompleteDraft, "savedAt" | "seenParts">>,
    Pick<CompleteDraft, "seenParts"> {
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

/** With the request's parts alone. */
export const emptyReport = (parts: CompletePartRow[]): TypedReport => ({
  report: "",
  hours: "",
  equipmentHours: "",
  signerName: "",
  parts: withoutEmpty(parts),
  seenParts: parts.flatMap(({ plannedPartId }) => plannedPartId ?? []),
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

type Reported = Pick<
  RequestDetail,
  "returnReason" | "engineerReport" | "engineerHours" | "equipmentHoursAtWork" | "claim" | "failure"
>;
export type ReportSource = Reported &
  Pick<RequestDetail, "parts"> & {
    equipment: Pick<RequestDetail["equipment"], "engineHours">;
    workTypes: readonly Pick<RequestWorkType, "id" | "name" | "hours" | "checklist">[];
  };

/** Where the request's parts are: what the engineer has given back he did not use. */
type Custody = readonly StockCustodyRow[];

/** Works that came back are handed in again with the report that they had. */
const isReturned = ({ returnReason, engineerReport }: Reported) => !!returnReason && !!engineerReport;

/** What the form opens with when nothing is kept on the phone: the report that was returned, or what is planned. */
export function requestFill(request: ReportSource, marks: readonly string[], custody?: Custody): TypedReport {
  const { parts, workTypes } = request;
  const empty = emptyReport(partsFromRequest(parts, custody));
  const pickedWorks = workTypes.map(({ id, name, hours }) => ({ id, name, hours }));
  const checklistLine = checklistReportLine(requestChecklist(workTypes), marks);
  if (isReturned(request)) {
    const returned = returnedReport(request);
    return { ...empty, pickedWorks, ...returned, report: withNewChecklist(returned.report, checklistLine) };
  }
  if (workTypes.length === 0) return empty;
  return {
    ...empty,
    pickedWorks,
    hours: roundedHours(workTypes.reduce((sum, { hours }) => sum + hours, 0)),
    report: withChecklistLine(workTypes.map(workLine).join("\n"), checklistLine),
  };
}

const withNewChecklist = (report: string, line: string | null) =>
  line ? withChecklistLine(report, line) : report;

function returnedReport({ equipment, claim, failure, ...request }: ReportSource) {
  const { engineerReport, engineerHours, equipmentHoursAtWork: atWork } = request;
  return {
    report: engineerReport ?? "",
    hours: engineerHours ? withComma(engineerHours) : "",
    // The machine has worked on since: such a reading would be refused.
    equipmentHours: atWork !== null && atWork >= equipment.engineHours ? withComma(atWork) : "",
    claim: {
      failedUnit: claim?.failedUnit ?? "",
      failureCause: claim?.failureCause ?? "",
      failedPartSerial: claim?.failedPartSerial ?? "",
      failedPartBatch: claim?.failedPartBatch ?? "",
      failedPartNumber: claim?.failedPartNumber ?? "",
    },
    failure: { failedUnit: failure?.unit ?? "", failureCause: failure?.cause ?? "" },
  };
}

/** What the form opens with: the draft, with the parts that have come since, or else what the request has. */
export function firstFill(
  request: ReportSource,
  draft: CompleteDraft | null,
  marks: readonly string[],
  custody?: Custody,
): TypedReport {
  if (!draft) return requestFill(request, marks, custody);
  const { parts, workTypes } = request;
  const empty = emptyReport(partsFromRequest(parts));
  const checklistLine = checklistReportLine(requestChecklist(workTypes), marks);
  const { savedAt: _, controlDraft = {}, claim = empty.claim, failure = empty.failure, ...typed } = draft;
  const report = withNewChecklist(draft.report, checklistLine);
  const { seenParts } = draft;
  return withPartsNow(
    { ...empty, ...typed, seenParts, controlDraft, claim, failure, report },
    parts,
    custody,
  );
}

/** The form with the request's parts as they are now, and with those that it has got since it was filled. */
export function withPartsNow(
  typed: TypedReport,
  parts: ReportSource["parts"],
  custody?: Custody,
): TypedReport {
  const { seenParts: seen } = typed;
  if (!seen) return { ...typed, parts: followingRequest(typed.parts, parts, custody) };
  const unseen = parts.flatMap(({ id }) => (id && !seen.includes(id) ? id : []));
  const rowOf = (part: ReportSource["parts"][number]) => partsFromRequest([part])[0]!;
  const rows = withUnseenParts(typed.parts, parts, seen, rowOf);
  return {
    ...typed,
    parts: followingRequest(rows, parts, custody),
    seenParts: [...seen, ...unseen],
  };
}

/** A cleared form: the planned parts come back, and so does a report that was returned. */
export const clearedReport = (request: ReportSource, fill: TypedReport): TypedReport =>
  isReturned(request) ? fill : { ...emptyReport(fill.parts), seenParts: fill.seenParts };

/** Whether the form holds anything that the request alone does not fill in. */
export function isWorthKeeping(typed: TypedReport, fill: TypedReport, type: RequestType): boolean {
  const { seenParts: _, ...draft } = draftOf(typed, type);
  return draftHasContent(draft, fill.parts) && !hasKept(draftOf(fill, type), draft);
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
