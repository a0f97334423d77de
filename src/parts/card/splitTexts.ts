/*
 * Answers what a buyer needs when dividing a price request among suppliers: whether that is still
 * possible, which analogs he accepts and whether the chosen orders exist. Offers come from the
 * split rules, looked up by line id.
 */
import type { PartQuoteSplit } from "@/model/parts/quoteBodies";
import type { PartQuote, PartQuoteLine } from "@/model/parts/quoteRecords";
import { replacementText } from "../offerRules";
import { partQuoteSplitOptions, partQuoteSplitReview } from "../splitRules";

export const articlesText = (lines: readonly Pick<PartQuoteLine, "article">[]): string =>
  lines.map(({ article }) => article).join(", ");

/** Whether suppliers can still be chosen line by line. */
export function canSplit(quote: PartQuote): boolean {
  const { status, split, customer } = quote;
  if (status !== "OPEN" || split?.source || customer?.approval === "PENDING") return false;
  // Reviewed with nothing chosen; one missing line with an option is enough.
  const { missing } = partQuoteSplitReview(quote, {});
  return missing.some(({ id }) => partQuoteSplitOptions(quote, id).length > 0);
}

/** The analogs that the buyer agrees to with these offers. */
export const splitReplacements = (quote: PartQuote, chosen: PartQuoteSplit["lines"]): string[] =>
  chosen.flatMap(({ quoteLineId, offerId, acceptAnalog }) => {
    const asked = quote.lines.find(({ id }) => id === quoteLineId);
    const option = partQuoteSplitOptions(quote, quoteLineId).find(({ offer }) => offer.id === offerId);
    // The empty array makes flatMap drop lines without an accepted analog, or whose line or offer
    // is no longer found.
    return acceptAnalog && asked && option ? replacementText(asked, option.line) : [];
  });

/** Whether all these lines are ordered from the chosen suppliers. */
export function isOrdered(quote: PartQuote, chosen: PartQuoteSplit["lines"]): boolean {
  return chosen.every(({ quoteLineId, offerId }) => {
    const offer = quote.offers.find(({ id }) => id === offerId);
    // Split orders are matched by supplier name. An empty choice counts as ordered.
    const order = quote.split?.orders.find(({ lineIds }) => lineIds.includes(quoteLineId));
    return !!order && order.supplier === offer?.supplier.name;
  });
}
