/*
 * Holds the wording and the small rules of the seller's side of a price request, from the question
 * asked to the goods kept. The functions are pure: they take a request, a suggestion or an order
 * and return texts or lines. Two rules are shared with the components, whether an offer can be
 * edited and whether payment is due, so that texts and controls agree. An entry that does not
 * apply is returned as a falsy value in its place.
 */
import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PriceSuggestion } from "@/model/parts/priceRecords";
import { PART_OFFER_STATUS_LABELS, PART_ORDER_STATUS_LABELS } from "@/model/parts/quoteCodes";
import type { PartOrder } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { directPaymentText, orderLineText } from "../orderTexts";

/** An offer can be made, changed and made again until the buyer has chosen. */
export const isOfferEditable = ({ status, myOffer }: Pick<MarketQuote, "status" | "myOffer">): boolean =>
  status === "OPEN" && (!myOffer || myOffer.status === "ACTIVE" || myOffer.status === "WITHDRAWN");

/**
 * The offer's own status comes last and is left out while the seller has not answered.
 */
export const askedText = ({ number, city, addressed, toAll, myOffer }: MarketQuote): string =>
  dots(
    number,
    `доставка в ${city}`,
    addressed && "адресно вам",
    toAll && "поставщиков этой марки в городе нет",
    myOffer && PART_OFFER_STATUS_LABELS[myOffer.status],
  );

/** The server counts a time that the price list lacks as 0 days. Only what is in stock can go out today. */
export function listedDays({ lines, deliveryDays }: PriceSuggestion): number | null {
  // A stock of 0 counts like an unknown one. A line with no days and stock 3 can go out today, but
  // with stock 0 or null its time is unknown.
  const isUnknown = lines.some((line) => line.deliveryDays === null && !line.stockQty);
  // Only a total of 0 is doubted. A total of 5 days is kept even if some line has no time of its
  // own.
  return deliveryDays === 0 && isUnknown ? null : deliveryDays;
}

export function suggestionLines(suggestion: PriceSuggestion, asked: number): Line[] {
  // The suggestion may cover fewer parts than were asked, so the count reads, for example, "3 из
  // 5".
  const { lines } = suggestion;
  const listed = listedDays(suggestion);
  // Null has to be told apart from 0 here: the first means the time is not stated, the second that
  // the goods are in stock.
  const days = listed === null ? "не указан" : listed === 0 ? "со склада" : `${listed} дн`;
  return [
    `По вашему прайсу: ${lines.length} из ${asked} поз.`,
    { text: `Срок по прайсу — ${days}. Проверьте цены и отправьте.`, kind: "caption" },
  ];
}

/** What the seller's own price list says about one part. */
export function listedText({ price, stockQty, deliveryDays }: PriceSuggestion["lines"][number]): string {
  // Both checks are against null, so a stock of 0 is still said as "в наличии 0" and not passed
  // over.
  return dots(
    `В прайсе: ${formatNumber(price)} ₽`,
    stockQty !== null && `в наличии ${formatNumber(stockQty)}`,
    deliveryDays !== null && `${deliveryDays} дн.`,
  );
}

/**
 * A missing amount goes to the formatter as it is. Math.round would turn null into 0, and an
 * unknown sum would read as a price of 0.
 */
const wholeRoubles = (amount: number | null | undefined) =>
  `${formatNumber(amount == null ? amount : Math.round(amount))} ₽`;

/**
 * Also decides whether the order card offers the button that confirms payment, so the text and the
 * button rest on one rule.
 */
export const needsPayment = ({ status, payment }: PartOrder): boolean => status !== "CANCELLED" && !payment;

export const soldLines = (order: PartOrder): Line[] => [
  dots(`Заказ: ${PART_ORDER_STATUS_LABELS[order.status]}`, wholeRoubles(order.total)),
  needsPayment(order) && directPaymentText(order),
];

/** The way of an order so far. */
export function deliveryLines(order: PartOrder): Line[] {
  const { status, shippedAt, waybill, receivedAt, closedShort, returnedAt } = order;
  // In a PARTIAL order the receipt covers only some of the goods, and the wording has to say so.
  const came = status === "PARTIAL" ? "получил часть" : "получил";
  // Each line hangs on its own time and not on the status, so earlier steps stay visible as the
  // order moves on.
  return [
    shippedAt && dots(`Отгружено ${formatDateTime(shippedAt)}`, waybill),
    receivedAt &&
      dots(`Покупатель ${came} ${formatDateTime(receivedAt)}`, closedShort && "закрыт с недопоставкой"),
    returnedAt && `Возврат от покупателя ${formatDateTime(returnedAt)} — причина в уведомлении`,
  ];
}

/** What the buyer has kept of an order that came. */
export function keptLines({ status, total, base, lines }: PartOrder): Line[] {
  // Before anything has come, the base may differ from the total without meaning anything to the
  // seller, so the sum waits for one of these two statuses.
  const hasCome = status === "PARTIAL" || status === "RECEIVED";
  // A PARTIAL order lists all its parts, so those still missing are seen. Otherwise a part shows
  // only if some of it was received or returned.
  const shown = lines.filter(
    ({ received, returned }) => status === "PARTIAL" || received > 0 || returned > 0,
  );
  // The two sums are compared before rounding, so a base of 99.6 against a total of 100 still gets
  // the line, though both round to 100.
  return [
    hasCome && base !== total && `По факту ${wholeRoubles(base)} — полученное без возвращённого`,
    ...shown.map((line): Line => ({ text: orderLineText(line), kind: "secondary" })),
  ];
}
