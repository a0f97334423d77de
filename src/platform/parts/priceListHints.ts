/*
 * Matches price list rows to articles in two ways: as a ready answer to one price request, and as
 * a summary across sellers. Both go by the normalized article key, so spelling such as "a-1" still
 * finds "A1". A missing delivery term means from stock and counts as 0 days in both.
 */
import type { ArticlePriceHint, ByArticle, PriceSuggestion } from "@/model/parts/priceRecords";
import { normalizeArticle } from "@/parts/articles";
import type { PriceListItem } from "./priceListRows";

// What the platform makes of the fresh price lists.

type Listed = Pick<PriceListItem, "articleKey" | "price" | "stockQty" | "deliveryDays">;

/** A seller's answer as his own price list gives it. */
export function priceSuggestionFrom(
  quoteLines: readonly { id: string; article: string }[],
  items: readonly Listed[],
): PriceSuggestion | null {
  // If the list repeats a key, its last row wins.
  const byKey = new Map(items.map((item) => [item.articleKey, item]));
  const lines = quoteLines.flatMap(({ id, article }) => {
    // List rows carry a ready key, while the article of a quote line has yet to be normalized.
    // Lines without a match are left out of the suggestion.
    const item = byKey.get(normalizeArticle(article));
    if (!item) return [];
    const { price, stockQty, deliveryDays } = item;
    return { quoteLineId: id, price, analogArticle: null, stockQty, deliveryDays };
  });
  // This also guards the maximum below, which would be -Infinity for no lines.
  if (lines.length === 0) return null;
  // The whole answer takes as long as its slowest line: terms of null and 7 give 7.
  return { lines, deliveryDays: Math.max(...lines.map(({ deliveryDays }) => deliveryDays ?? 0)) };
}

/** What the lists of many sellers say about each article. */
export function aggregatePriceHints(
  rows: readonly (Listed & { supplierId: string })[],
): ByArticle<ArticlePriceHint> {
  const byKey = new Map<string, (typeof rows)[number][]>();
  for (const row of rows) byKey.set(row.articleKey, [...(byKey.get(row.articleKey) ?? []), row]);
  const hints = [...byKey].map(([key, known]): [string, ArticlePriceHint] => {
    // Counts distinct sellers, since one may list the same article in several rows.
    const sellers = (some: typeof known) => new Set(some.map(({ supplierId }) => supplierId)).size;
    // Prices 20 and 10 from one seller and 30 from another give a minimum of 10 and two suppliers.
    // Unknown stock does not count as in stock.
    const hint = {
      minPrice: Math.min(...known.map(({ price }) => price)),
      suppliers: sellers(known),
      inStock: sellers(known.filter(({ stockQty }) => (stockQty ?? 0) > 0)),
      minDeliveryDays: Math.min(...known.map(({ deliveryDays }) => deliveryDays ?? 0)),
    };
    return [key, hint];
  });
  return Object.fromEntries(hints);
}
