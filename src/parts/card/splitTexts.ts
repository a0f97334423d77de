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
  const { missing } = partQuoteSplitReview(quote, {});
  return missing.some(({ id }) => partQuoteSplitOptions(quote, id).length > 0);
}

/** The analogs that the buyer agrees to with these offers. */
export const splitReplacements = (quote: PartQuote, chosen: PartQuoteSplit["lines"]): string[] =>
  chosen.flatMap(({ quoteLineId, offerId, acceptAnalog }) => {
    const asked = quote.lines.find(({ id }) => id === quoteLineId);
    const option = partQuoteSplitOptions(quote, quoteLineId).find(({ offer }) => offer.id === offerId);
    return acceptAnalog && asked && option ? replacementText(asked, option.line) : [];
  });

/** Whether orders cover all these lines. */
export function isOrdered(quote: PartQuote, chosen: PartQuoteSplit["lines"]): boolean {
  const ordered = quote.split?.orders.flatMap(({ lineIds }) => lineIds);
  return chosen.every(({ quoteLineId }) => ordered?.includes(quoteLineId));
}
