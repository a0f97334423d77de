import { PART_SHIP_METHOD_LABELS, RECEIPT_DISCREPANCY_LABELS } from "@/model/parts/quoteCodes";
import type { PartOrder, PartOrderLine, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { dayMonth } from "@/model/time/days";

type Shipping = Partial<Pick<PartOrder, "shipMethod" | "carrier" | "trackNumber">>;

/** How an order was sent. */
export function shipMethodText({ shipMethod, carrier, trackNumber }: Shipping): string | null {
  const method = shipMethod && PART_SHIP_METHOD_LABELS[shipMethod];
  const parts = [
    shipMethod === "CARRIER" ? (carrier ?? method) : method,
    trackNumber && `трек ${trackNumber}`,
  ];
  return parts.filter(Boolean).join(", ") || null;
}

type DirectPayment = Pick<PartOrder, "paidAt" | "paidBy" | "paymentConfirmedAt">;

/** The state of a payment that goes past the platform. */
export function directPaymentText(order: DirectPayment, viaPlatform = false): string | null {
  const { paidAt, paidBy, paymentConfirmedAt } = order;
  if (viaPlatform) return null;
  if (paymentConfirmedAt) return `Оплата получена поставщиком ${dayMonth(paymentConfirmedAt)}`;
  if (!paidAt) return "Не оплачено";
  return `Оплачено ${dayMonth(paidAt)}${paidBy ? ` — отметил ${paidBy}` : ""}, поставщик ещё не подтвердил`;
}

interface Named {
  name: string;
}

/** The name of whoever made an offer: a company, or an own supplier who was asked by link. */
export const offerSupplierName = (offer: { company?: Named | null; invite?: Named | null }): string =>
  offer.company?.name ?? offer.invite?.name ?? "поставщик";

/** How much of an ordered part came, and went back. */
export function orderLineText({ name, unit, ordered, received, returned }: PartOrderLine): string {
  const back = returned > 0 ? `, возвращено ${formatNumber(returned)}` : "";
  return `${name}: получено ${formatNumber(received)} из ${formatNumber(ordered)} ${unit}${back}`;
}

export function discrepancyText(
  { quoteLineId, kind, quantity }: ReceiptDiscrepancy,
  lines: readonly PartOrderLine[],
): string {
  const line = lines.find((known) => known.quoteLineId === quoteLineId);
  return dots(
    line?.name,
    RECEIPT_DISCREPANCY_LABELS[kind],
    `${formatNumber(quantity)} ${line?.unit ?? ""}`.trim(),
  );
}
