/*
 * Reduces the price requests of one service request to the single thing it waits for, or null.
 * Every quote first goes through orderWait, which answers for chosen quotes with an order in
 * transit; the latest expected day among them wins. Open price requests count when there is no
 * such order. Days and creation times are compared as strings, so they must keep one ISO format
 * for the order to be right.
 */
import type { PartsWait } from "@/model/parts/partsWait";
import { isInTransit, type PartQuoteStatus } from "@/model/parts/quoteCodes";
import type { PartOrder } from "@/model/parts/quoteRecords";
import { originalPartDeliveryDate } from "@/parts/orderRules";
import { offerSupplierName, shipMethodText } from "@/parts/orderTexts";

/** A price request of a service request, as the platform keeps it. */
export interface WaitedQuote extends Pick<PartsWait, "deliveryKind" | "receiverId" | "pickupBy"> {
  id: string;
  number: string;
  status: PartQuoteStatus;
  createdAt: string;
  chosenAt: string | null;
  order:
    | (Pick<
        PartOrder,
        "status" | "shipMethod" | "carrier" | "trackNumber" | "paidAt" | "paymentConfirmedAt"
      > & {
        expectedDeliveryOn: string | null;
        pickupAddress: string | null;
        /** Paid through the platform. */
        viaKalvor: boolean;
        offer: { deliveryDays: number } & Parameters<typeof offerSupplierName>[0];
      })
    | null;
}

/** What a request waits for: its last delivery, else its newest open price request. `today` is a day. */
export function partsWaitFrom(
  quotes: readonly WaitedQuote[],
  today: string,
): Omit<PartsWait, "repairRisk"> | null {
  // orderWait gives null for a quote that is not on its way, and flatMap drops it as an empty
  // list.
  const orders = quotes.flatMap((quote) => orderWait(quote, today) ?? []);
  // The work can start when the last delivery is there, so the latest day wins. Of equal days the
  // first in the list stays, as the comparison is strict.
  if (orders.length > 0)
    return orders.reduce((last, wait) => ((wait.expectedBy ?? "") > (last.expectedBy ?? "") ? wait : last));
  const open = quotes.filter(({ status }) => status === "OPEN");
  if (open.length === 0) return null;
  const newest = open.reduce((last, quote) => (quote.createdAt > last.createdAt ? quote : last));
  // No order exists at this stage, so its fields are stated as null to give both stages the same
  // shape.
  const nothing = { shipped: null, pickupAddress: null, paid: null, supplier: null, expectedBy: null };
  return { stage: "QUOTING", ...waitedBy(newest), ...nothing, overdue: false };
}

const waitedBy = ({ id, number, deliveryKind, receiverId, pickupBy }: WaitedQuote) => ({
  quoteId: id,
  quoteNumber: number,
  deliveryKind,
  receiverId,
  pickupBy,
});

/**
 * Null unless the quote was chosen, has its choice date and its order is in transit.
 */
function orderWait(quote: WaitedQuote, today: string): Omit<PartsWait, "repairRisk"> | null {
  const { status, chosenAt, order } = quote;
  if (status !== "CHOSEN" || !chosenAt || !order || !isInTransit(order.status)) return null;
  const { offer, expectedDeliveryOn, pickupAddress, viaKalvor, paidAt, paymentConfirmedAt } = order;
  // A delivery day set on the order goes first, cut to its date. Otherwise the offer's term is
  // counted from the choice: chosen on 2027-05-10 with 4 days gives 2027-05-14.
  const expectedBy =
    expectedDeliveryOn?.slice(0, 10) ?? originalPartDeliveryDate(chosenAt, offer.deliveryDays);
  const isOrdered = order.status === "ORDERED";
  // Paid is null, not false, for an order paid through the platform; for others either the payment
  // mark or its confirmation is enough. A delivery due today is not overdue.
  return {
    stage: isOrdered ? "ORDERED" : "SHIPPED",
    ...waitedBy(quote),
    shipped: isOrdered ? null : shipMethodText(order),
    pickupAddress,
    paid: viaKalvor ? null : !!(paidAt || paymentConfirmedAt),
    supplier: offerSupplierName(offer),
    expectedBy,
    overdue: expectedBy < today,
  };
}
