/*
 * Turns a seller's offer into the texts of a form and the texts back into the body that is sent.
 * The form is one flat record of strings, in which a line's fields are told apart by the line id
 * in their names. offerTexts and suggestedTexts write such records, the error functions judge
 * single texts, and offerBody reads the record only when they find nothing wrong. The total is
 * read through the same line and delivery helpers as the body, so both count the same prices.
 */
import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PriceSuggestion } from "@/model/parts/priceRecords";
import type { PartOfferLine } from "@/model/parts/quoteRecords";
import type { PartOfferInput } from "@/model/parts/sellerBodies";
import { numberError, parseDecimal, withComma } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { isoDayError } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { offerTotal } from "../offerRules";
import { listedDays } from "./marketTexts";

type LineField = "price" | "analog" | "fit" | "availability" | "origin";

/** The name of a line's field among the texts of the form. */
export const lineField = (field: LineField, lineId: string): string => `${field} ${lineId}`;

/**
 * Tests for null, not for falsiness, so zero days become "0" and not an empty field. 12.5 becomes
 * "12,5".
 */
const textOf = (value: number | null | undefined) => (value == null ? "" : withComma(value));

/** What the form begins with: the seller's own offer. */
export function offerTexts({ lines, myOffer }: Pick<MarketQuote, "lines" | "myOffer">): Typed<string> {
  // Goes by the lines of the quote, so a line the seller left out still gets its five texts. The
  // offered line is found by its id, since an offer may hold fewer lines and positions would not
  // match.
  const offered = lines.flatMap(({ id }): [string, string][] => {
    const line = myOffer?.lines.find(({ quoteLineId }) => quoteLineId === id);
    const { analogArticle, analogCompatibility, availability, origin } = line ?? {};
    // An offer that names an analog but no origin is shown as ANALOG; without an analog the choice
    // stays open.
    return [
      [lineField("price", id), textOf(line?.price)],
      [lineField("analog", id), analogArticle ?? ""],
      [lineField("fit", id), analogCompatibility ?? ""],
      [lineField("availability", id), availability ?? ""],
      [lineField("origin", id), origin ?? (analogArticle ? "ANALOG" : "")],
    ];
  });
  // Line names such as "price <id>" contain a space, so spreading them last can't overwrite the
  // fixed names above.
  return {
    validUntil: myOffer?.validUntil ?? "",
    deliveryDays: textOf(myOffer?.deliveryDays),
    deliveryCostMode: myOffer?.deliveryCostMode ?? "",
    deliveryPrice: textOf(myOffer?.deliveryPrice),
    comment: myOffer?.comment ?? "",
    ...Object.fromEntries(offered),
  };
}

/** The prices of the seller's own price list, and its delivery time if it has one. */
export function suggestedTexts(suggestion: PriceSuggestion): Typed<string> {
  const days = listedDays(suggestion);
  const prices = suggestion.lines.map(({ quoteLineId, price }) => [
    lineField("price", quoteLineId),
    withComma(price),
  ]);
  // The delivery time is left out when it is unknown, so spreading the result over typed texts
  // keeps what the seller entered. The test against null lets 0 through as "0".
  return { ...Object.fromEntries(prices), ...(days !== null && { deliveryDays: String(days) }) };
}

export const priceError = (text?: string) => numberError(text, { most: 100_000_000 });
export const deliveryPriceError = (text?: string) => numberError(text, { most: 10_000_000 });
/**
 * Whole days from a text: "0" is accepted and "2,5" is not. An empty text is no error here, so
 * offerBody has to look for the missing number itself.
 */
export const daysError = (text?: string) => numberError(text, { whole: true, most: 365 });

export const validityError = ({ validUntil = "" }: Typed<string>): string | undefined =>
  isoDayError(validUntil);

/** Delivery has a price of its own, unless the seller says otherwise. */
export const hasDeliveryPrice = ({ deliveryCostMode }: Typed<string>): boolean =>
  !deliveryCostMode || deliveryCostMode === "SEPARATE";

type Lines = MarketQuote["lines"];

/**
 * Reads one line back from the flat texts. An absent or empty text becomes null, so an unpriced
 * line is still part of the offer with a null price.
 */
function offeredLine(typed: Typed<string>, id: string): PartOfferLine {
  const text = (field: LineField) => typed[lineField(field, id)] ?? "";
  const origin = text("origin") || null;
  // An analog typed before the origin was set to ORIGINAL stays among the texts but is not sent,
  // so it comes back if the origin is changed again.
  return {
    quoteLineId: id,
    price: parseDecimal(text("price")),
    analogArticle: origin === "ORIGINAL" ? null : text("analog").trim() || null,
    analogCompatibility: text("fit") || null,
    availability: (text("availability") || null) as PartOfferLine["availability"],
    origin: origin as PartOfferLine["origin"],
  };
}

/**
 * A price typed under another delivery mode may still be in the form. Both the body and the total
 * come here, so neither counts it once the mode is INCLUDED or BUYER.
 */
const deliveryPriceOf = (typed: Typed<string>) =>
  hasDeliveryPrice(typed) ? parseDecimal(typed.deliveryPrice ?? "") : null;

/** What is sent; nothing while a text can't be read, or nobody could say when the parts come. */
export function offerBody(typed: Typed<string>, lines: Lines): PartOfferInput | undefined {
  const { validUntil = "", deliveryDays = "", deliveryPrice, comment = "" } = typed;
  const days = parseDecimal(deliveryDays);
  // Holds the first message found, and only its presence matters. The delivery price is judged
  // only while it has a price of its own, so an unreadable text in an unused field doesn't block
  // the offer.
  const isWrong =
    daysError(deliveryDays) ||
    validityError(typed) ||
    lines.some(({ id }) => priceError(typed[lineField("price", id)])) ||
    (hasDeliveryPrice(typed) && deliveryPriceError(deliveryPrice));
  // Compares with null because 0 is a valid answer, delivery on the same day.
  if (days === null || isWrong) return undefined;
  return {
    validUntil: validUntil.trim() || null,
    deliveryDays: days,
    deliveryCostMode: (typed.deliveryCostMode || null) as PartOfferInput["deliveryCostMode"],
    deliveryPrice: deliveryPriceOf(typed),
    comment: comment.trim() || null,
    lines: lines.map(({ id }) => offeredLine(typed, id)),
  };
}

/**
 * Makes no checks before adding up, unlike offerBody, so there is a sum to show while the form is
 * only partly filled.
 */
export function offerTotalText(typed: Typed<string>, lines: Lines): string {
  const offered = lines.map(({ id }) => offeredLine(typed, id));
  // For two pieces at 100,5 and a delivery price of 99 the total is 300; priced counts the lines
  // that have a price, 1 of 2 if the other is blank.
  const { total, priced } = offerTotal(offered, lines, deliveryPriceOf(typed));
  return dots(`Итого ${formatNumber(total)} ₽ с НДС`, `с ценой ${priced} из ${lines.length}`);
}
