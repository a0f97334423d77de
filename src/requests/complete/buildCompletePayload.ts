/*
 * Turns the typed report into the body that completes the request. Texts are trimmed, numbers
 * parsed and untouched parts dropped; an optional block is spread in only when its condition
 * holds, so otherwise its key is absent and not null.
 */
import type { FailureCause } from "@/model/requests/failures";
import type { CompletePayload } from "@/model/requests/reportBodies";
import type { SignaturePath } from "@/model/requests/signatures";
import { parseDecimal } from "@/model/text/decimals";
import { isPartTouched } from "./partRows";
import type { CompletePartRow, FailureDraft, WarrantyDraft } from "./reportDraft";

/** Of who signs. */
export const SHORTEST_NAME = 3;

/** What the engineer has typed about his works, as the checks and the body need it. */
export interface CompleteForm {
  report: string;
  /**
   * Typed text, where a comma is accepted: "4,5" is sent as 4.5. Text that can't be parsed is sent
   * as 0.
   */
  hours: string;
  /**
   * Unlike the worked hours, an empty value is sent as null.
   */
  equipmentHours: string;
  parts: readonly CompletePartRow[];
  /**
   * Sent only with a path and a trimmed name of at least SHORTEST_NAME characters.
   */
  signature?: { signerName: string; path: SignaturePath | null };
  workTypeIds?: string[];
  /** Of a warranty request. */
  claim?: WarrantyDraft;
  /** Of a repair, a breakdown or diagnostics. */
  failure?: FailureDraft;
}

/** The body that completes the request, without the results of its control steps. */
export function buildCompletePayload(form: CompleteForm): CompletePayload {
  const { signature, workTypeIds, claim, failure } = form;
  // A blank unit becomes null, and the cause then becomes null as well, whatever was chosen.
  const failedUnit = failure?.failedUnit.trim() || null;
  const signerName = signature?.signerName.trim() ?? "";
  return {
    engineerReport: form.report.trim(),
    failedUnit,
    failureCause: (failedUnit && (failure?.failureCause as FailureCause)) || null,
    engineerHours: parseDecimal(form.hours) ?? 0,
    equipmentHoursAtWork: parseDecimal(form.equipmentHours),
    parts: form.parts.filter(isPartTouched).map(partBody),
    ...(workTypeIds?.length && { workTypeIds }),
    ...(signature?.path &&
      signerName.length >= SHORTEST_NAME && { customerSignature: { signerName, path: signature.path } }),
    ...(claim?.failureCause && {
      claim: {
        failedUnit: claim.failedUnit.trim(),
        failureCause: claim.failureCause as FailureCause,
        failedPartSerial: claim.failedPartSerial.trim() || null,
        failedPartBatch: claim.failedPartBatch.trim() || null,
        failedPartNumber: claim.failedPartNumber.trim() || null,
      },
    }),
  };
}

/**
 * The warehouse is sent only with a catalog part, and the lot only with both. A typed row with a
 * warehouse and a lot but no partId therefore loses the two.
 */
function partBody(row: CompletePartRow): NonNullable<CompletePayload["parts"]>[number] {
  const { plannedPartId, warehouseId, partId, lotId } = row;
  return {
    ...(plannedPartId && { plannedPartId }),
    name: row.name.trim(),
    article: row.article.trim() || null,
    quantity: parseDecimal(row.quantity) ?? 0,
    unit: row.unit,
    ...(partId && { partId }),
    ...(partId && warehouseId && { warehouseId, ...(lotId && { lotId }) }),
  };
}
