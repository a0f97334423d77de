/*
 * Turns an order into the lines of text shown on its card: the expedited delivery, the progress,
 * and what has come. The functions are pure and independent of one another. Facts that are not
 * there leave falsy entries in the arrays, which the `Line` type allows, so the order of the
 * entries is simply the order on the screen.
 */
import { EXPEDITED_RECEIPT_LABELS } from "@/model/parts/quoteCodes";
import type { PartOrder, PartQuote } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import { amountText, offerComparison, offerComparisonText } from "../offerRules";
import { directPaymentText, orderLineText, shipMethodText } from "../orderTexts";

/**
 * Gives one heading and then two entries per part, so two parts make five entries. Without an
 * expedited receipt the list is empty.
 */
export function expeditedLines({ expeditedReceipt }: PartOrder): Line[] {
  if (!expeditedReceipt) return [];
  const { dueOn, lines } = expeditedReceipt;
  return [
    `Ускоренная поставка до ${formatIsoDate(dueOn)}`,
    ...lines.flatMap(({ article, name, status, promised, received, remaining, unit }): Line[] => [
      dots(article, name, EXPEDITED_RECEIPT_LABELS[status]),
      {
        text: dots(
          `Обещано ${formatNumber(promised)}`,
          `получено ${formatNumber(received)}`,
          `остаток ${formatNumber(remaining)} ${unit}`,
        ),
        kind: "caption",
      },
    ]),
  ];
}

/** How the order compares with the other offers, and where it is. */
export function progressLines(quote: PartQuote, order: PartOrder): Line[] {
  const { shippedAt, waybill, shipComment, receivedAt, warehouse, closedShort, returnedAt } = order;
  const { status, pickupAddress, siteReceivedBy, paymentConfirmedAt, paidAt, payment } = order;
  const comparison = offerComparison(quote);
  // False for a cancelled order, which drops the payment entry at the end of the list.
  const paid = status !== "CANCELLED" && directPaymentText(order, !!payment);
  // Equal cost counts as good: `saved` of 0 gives the "safe" tone, and only a negative one warns.
  // For the payment, confirmation outranks the mark of having paid: confirmed is "safe", paid but
  // unconfirmed is "chalk", neither is "warn".
  return [
    comparison && {
      text: offerComparisonText(comparison, amountText),
      tone: comparison.saved >= 0 ? "safe" : "warn",
    },
    shippedAt &&
      dots(
        `Отгружено ${formatDateTime(shippedAt)}`,
        waybill && `накладная ${waybill}`,
        shipMethodText(order),
        shipComment,
      ),
    receivedAt &&
      dots(
        `Получено ${formatDateTime(receivedAt)}`,
        warehouse && `на «${warehouse.name}»`,
        closedShort && "закрыт с недопоставкой",
      ),
    returnedAt && `Возврат поставщику ${formatDateTime(returnedAt)}`,
    pickupAddress && `Где забрать: ${pickupAddress}`,
    siteReceivedBy && `Принял ${siteReceivedBy.fullName} — позиции в заявке`,
    paid && { text: paid, tone: paymentConfirmedAt ? "safe" : paidAt ? "chalk" : "warn" },
  ];
}

/** What has come so far, and what it comes to. */
export function cameLines({ status, total, base, lines }: PartOrder): Line[] {
  // The actual sum is shown only once something has come and it differs from the total; if both
  // are equal the line would add nothing. The part lines do not depend on the status, and one with
  // only a returned quantity is listed too.
  const hasCome = status === "PARTIAL" || status === "RECEIVED";
  return [
    hasCome && base !== total && `По факту ${amountText(base)} — полученное без возвращённого`,
    ...lines
      .filter(({ received, returned }) => received > 0 || returned > 0)
      .map((line): Line => ({ text: orderLineText(line), kind: "secondary" })),
  ];
}
