import { PART_SHIP_METHOD_LABELS } from "@/model/parts/quoteCodes";
import type { PartOrder } from "@/model/parts/quoteRecords";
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
