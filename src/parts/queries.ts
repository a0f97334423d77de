import { at } from "@/core/at";
import { read } from "@/core/read";
import type { MarketQuote } from "@/model/parts/marketRecords";
import type { PartQuote } from "@/model/parts/quoteRecords";

/** A price request as its buyer sees it. */
export const partQuote = (id: string) => read<PartQuote>(["part-quotes", "one", id], at("part-quotes", id));

/** The same as a seller sees it. */
export const marketQuote = (id: string) =>
  read<MarketQuote>(["parts-market", "one", id], at("parts-market", id));
