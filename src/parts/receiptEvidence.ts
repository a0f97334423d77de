import type { ReceiptDiscrepancyKind } from "@/model/parts/quoteCodes";
import { readNumber } from "@/model/text/decimals";

/** What the user notes about a line that did not come as ordered, as typed. */
export interface DiscrepancyDraft<Photo> {
  kind: ReceiptDiscrepancyKind;
  quantity: string;
  reason: string;
  photo?: Photo;
}

/** The discrepancies of a receipt, by line, as they are sent, and their photos. */
export function receiptEvidence<Photo>(drafts: Readonly<Record<string, DiscrepancyDraft<Photo>>>) {
  const files: Photo[] = [];
  const discrepancies = Object.entries(drafts).map(([quoteLineId, { kind, quantity, reason, photo }]) => ({
    quoteLineId,
    kind,
    quantity: readNumber(quantity) ?? 0,
    reason: reason.trim(),
    ...(photo !== undefined && { photoIndex: files.push(photo) - 1 }),
  }));
  return { discrepancies, files };
}
