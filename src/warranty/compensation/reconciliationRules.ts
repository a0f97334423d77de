import type { z } from "zod";
import { readNumber } from "@/model/text/decimals";
import type { ClaimCompensation, CompensationShipment } from "@/model/warranty/claimRecords";
import type {
  CompensationReplyInput,
  compensationShipmentInputSchema,
} from "@/model/warranty/compensationBodies";
import type { Typed } from "@/ui/formStore";

type ReportInput = z.input<typeof compensationShipmentInputSchema>;
/** A report of the maker, or the filer's word on one. */
export type Reconciling = ReportInput | CompensationReplyInput;

/** The filer's bookings that can be the same thing: of exactly that quantity, and not matched yet. */
export function matchingReceipts(
  { fulfilment, shipments = [] }: Pick<ClaimCompensation, "fulfilment" | "shipments">,
  { quantity }: Pick<CompensationShipment, "quantity">,
) {
  const matched = shipments.map(({ receiptId }) => receiptId);
  return (fulfilment?.records ?? []).filter(
    (record) => record.quantity === quantity && !matched.includes(record.id),
  );
}

export function reportBody({ quantity, reference }: Typed<"quantity" | "reference">): ReportInput | null {
  const sent = readNumber(quantity);
  return sent && sent > 0 && reference.trim().length >= 2 ? { quantity: sent, reference } : null;
}

/** The report has the filer's word on it. */
export const hasReply = (sent: readonly CompensationShipment[], reply: CompensationReplyInput): boolean =>
  sent.some(
    ({ id, status, receiptId, note }) =>
      id === reply.shipmentId &&
      (reply.action === "CONFIRM"
        ? receiptId === reply.receiptId
        : status === "DISPUTED" && note === reply.note.trim()),
  );
