/*
 * Turns a buyer's price request, and a supplier's promise about a delivery, into ready texts and
 * tones for display. For a request, the order decides the state and tone when there is one, and
 * the offers give the lowest full price. Nothing here fetches or keeps data, so the result depends
 * on the arguments and the formatters alone.
 */
import {
  PART_ORDER_STATUS_LABELS,
  PART_QUOTE_STATUS_LABELS,
  SUPPLIER_PROMISE_LABELS,
  SUPPLIER_RESOLUTION_LABELS,
} from "@/model/parts/quoteCodes";
import type { PartQuoteItem, SupplierPromise } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import type { Line } from "@/ui/Lines";
import { machineText } from "../machineText";

function stateText({ status, order }: PartQuoteItem): string {
  // Comes before the status, so a RECEIVED order that was closed short reads as a shortfall and
  // not as received.
  if (order?.closedShort) return "Недопоставка";
  if (order && order.status !== "CANCELLED") return PART_ORDER_STATUS_LABELS[order.status];
  return PART_QUOTE_STATUS_LABELS[status];
}

/** The cheapest offer for everything that was asked. An old one still tells the price. */
function fromText({ lines, offers }: PartQuoteItem): string | false {
  // An offer counts only if it prices as many lines as were asked: with two lines, one that prices
  // a single line is left out however cheap it is.
  const whole = offers.filter(({ priced, status }) => priced === lines.length && status !== "REJECTED");
  // Math.min of no arguments is Infinity, so an empty list has to leave here, and false drops the
  // price from the facts.
  if (whole.length === 0) return false;
  return `от ${formatNumber(Math.round(Math.min(...whole.map(({ total }) => total))))} ₽`;
}

/** What a price request shows in the buyer's list. */
export function quoteTexts(quote: PartQuoteItem) {
  const { number, createdAt, city, lines, offers, order } = quote;
  return {
    title: dots(number, machineText(quote)),
    state: stateText(quote),
    tone: order ? ("safe" as const) : ("warn" as const),
    facts: dots(
      formatDate(createdAt),
      city,
      `${lines.length} поз.`,
      `предложений ${offers.length}`,
      fromText(quote),
    ),
  };
}

/**
 * Only an OVERDUE promise gets the warning tone; with other statuses the tone is left undefined.
 */
export function promiseLine({ outcome, promiseOn, status }: SupplierPromise): Line {
  return {
    text: dots(
      `${SUPPLIER_RESOLUTION_LABELS[outcome]} до ${formatIsoDate(promiseOn)}`,
      SUPPLIER_PROMISE_LABELS[status],
    ),
    kind: "caption",
    tone: status === "OVERDUE" ? "warn" : undefined,
  };
}
