import { useQuery } from "@tanstack/react-query";
import type { OwnPriceHint, PriceHistoryEntry } from "@/model/parts/priceRecords";
import type { PartQuote } from "@/model/parts/quoteRecords";
import { normalizeArticle, priceHintsArticles } from "../articles";
import { ownPriceHints, priceHistory } from "../queries";

/** What the buyer knows about the price of an article besides the offers. */
export interface KnownPrices {
  /** Earlier purchases, the last one first. */
  paid(article: string): readonly PriceHistoryEntry[];
  /** What his own suppliers ask. */
  own(article: string): readonly OwnPriceHint[];
}

export function useKnownPrices(
  { id, lines }: PartQuote,
  reads: { own: boolean; paid: boolean },
): KnownPrices {
  const articles = priceHintsArticles(lines);
  const paid = useQuery({ ...priceHistory(id, articles), enabled: reads.paid && !!articles });
  const own = useQuery({ ...ownPriceHints(articles), enabled: reads.own && !!articles });
  return {
    paid: (article) => paid.data?.[normalizeArticle(article)] ?? [],
    own: (article) => own.data?.[normalizeArticle(article)] ?? [],
  };
}
