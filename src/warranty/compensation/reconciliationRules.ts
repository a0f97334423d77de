import type { z } from "zod";
import { round2 } from "@/model/money/rounding";
import { readNumber } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { COMPENSATION_SUMMARY_UNITS } from "@/model/warranty/claimCodes";
import type { ClaimCompensation, CompensationShipment } from "@/model/warranty/claimRecords";
import type {
  CompensationReplyInput,
  compensationShipmentInputSchema,
} from "@/model/warranty/compensationBodies";
import type { Typed } from "@/ui/formStore";
import { tooShort } from "@/ui/tooShort";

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

/** What the maker has agreed to, and how much of it he has sent by his own reports. */
export function sentLine({
  kind,
  amount,
  hours,
  quantity,
  shipments = [],
}: Pick<ClaimCompensation, "kind" | "amount" | "hours" | "quantity" | "shipments">): string {
  const agreed = { MONEY: amount, LABOR: hours, PART: quantity }[kind];
  const sent = round2(shipments.reduce((sum, shipment) => sum + shipment.quantity, 0));
  const inUnits = (value: number) => `${formatNumber(value)} ${COMPENSATION_SUMMARY_UNITS[kind]}`;
  return dots(
    `Согласовано ${agreed === null ? "по решению производителя" : inUnits(agreed)}`,
    `отправлено ${inUnits(sent)}`,
    agreed !== null && `осталось ${inUnits(Math.max(0, round2(agreed - sent)))}`,
  );
}

export function reportBody({ quantity, reference }: Typed<"quantity" | "reference">): ReportInput | null {
  const sent = readNumber(quantity);
  return sent && sent > 0 && !tooShort(reference, 2) ? { quantity: sent, reference } : null;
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
