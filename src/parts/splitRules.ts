import { round2 } from "@/model/money/rounding";
import type { PartQuoteSplit } from "@/model/parts/quoteBodies";
import type { PartOffer, PartOfferLine, PartQuote } from "@/model/parts/quoteRecords";

// An order can be made line by line from several offers.

type Splittable = Pick<PartQuote, "lines" | "offers" | "split">;

interface SplitOption {
  offer: PartOffer;
  line: PartOfferLine & { price: number };
}

/** The offers that can supply one line. */
export function partQuoteSplitOptions(
  { offers }: Pick<PartQuote, "offers">,
  quoteLineId: string,
): SplitOption[] {
  return offers.flatMap((offer) => {
    if (offer.status !== "ACTIVE" || offer.expired) return [];
    const line = offer.lines.find((known) => known.quoteLineId === quoteLineId);
    return line?.price == null ? [] : { offer, line: { ...line, price: line.price } };
  });
}

/** The chosen offers by line, each as it was when it was chosen. */
export type SplitPicks = Readonly<Record<string, { offerId: string; offerUpdatedAt: string } | undefined>>;

export function partQuoteSplitReview(quote: Splittable, picks: SplitPicks) {
  const ordered = new Set(quote.split?.orders.flatMap(({ lineIds }) => lineIds));
  const missing = quote.lines.filter(({ id }) => !ordered.has(id));
  const lines: PartQuoteSplit["lines"] = [];
  /** What the delivery of each chosen offer costs, however many lines it supplies. */
  const deliveries = new Map<string, number>();
  let goods = 0;
  /** False when a chosen offer has changed since. */
  let current = true;
  for (const { id: quoteLineId, quantity } of missing) {
    const pick = picks[quoteLineId];
    if (!pick) continue;
    const option = partQuoteSplitOptions(quote, quoteLineId).find(({ offer }) => offer.id === pick.offerId);
    lines.push({ quoteLineId, ...pick, ...(option?.line.analogArticle && { acceptAnalog: true }) });
    if (option?.offer.updatedAt !== pick.offerUpdatedAt) {
      current = false;
      continue;
    }
    goods += option.line.price * quantity;
    deliveries.set(pick.offerId, option.offer.deliveryPrice ?? 0);
  }
  const delivery = [...deliveries.values()].reduce((sum, price) => sum + price, 0);
  return { missing, lines, current, orders: deliveries.size, total: round2(goods + delivery) };
}
