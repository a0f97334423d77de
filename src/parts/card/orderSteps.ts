import { isInTransit } from "@/model/parts/quoteCodes";
import type { PartOrder, PartQuote, ReceiptDiscrepancy } from "@/model/parts/quoteRecords";
import { isOpenForPlanning, STATUS_META } from "@/model/requests/requestCodes";
import { held, shortageLines } from "../orderRules";

/** The request still takes parts. */
export const isRequestOpen = ({ request }: Pick<PartQuote, "request">): boolean =>
  !!request && isOpenForPlanning(request.status);

/** What the buyer may do about his order now. `mayReorder` does not depend on `editable`. */
export function orderSteps(
  quote: Pick<PartQuote, "request" | "delivery" | "customer" | "shortageFollowUp">,
  order: PartOrder,
  { editable, mayReorder }: { editable: boolean; mayReorder: boolean },
) {
  const { status, lines } = order;
  // The customer pays for these, and they go to the request past the stock.
  const isCustomers = quote.customer?.approval === "APPROVED";
  const isComing = editable && isInTransit(status);
  const isPaid = !!(order.payment || order.paidAt || order.paymentConfirmedAt);
  const receives = isComing && !isCustomers;
  // The customer's have no other way. Of all others a finished request would count them as used.
  const isForRequest =
    isCustomers ||
    (quote.delivery.kind !== "WAREHOUSE" && !!quote.request && !STATUS_META[quote.request.status].terminal);
  return {
    pay: editable && !isCustomers && !isPaid && status !== "CANCELLED",
    takeToRequest: isComing && !!quote.request && isForRequest,
    receive: receives,
    closeShort: receives && status === "PARTIAL",
    cancel: receives && status === "ORDERED",
    repeat: editable && status !== "CANCELLED" && lines.length > 0,
    reorder:
      mayReorder &&
      (!quote.request || isRequestOpen(quote)) &&
      !quote.shortageFollowUp &&
      shortageLines(order).length > 0,
    giveBack:
      editable && (status === "PARTIAL" || status === "RECEIVED") && lines.some((line) => held(line) > 0),
  };
}

/** Broken and wrong parts are set aside until they go back. */
export const isSetAside = ({ kind, returnedAt }: ReceiptDiscrepancy): boolean =>
  kind !== "SHORTAGE" && !returnedAt;
