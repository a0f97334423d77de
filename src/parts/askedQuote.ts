import { serverNow } from "@/core/serverClock";
import { type Taken, taken } from "@/core/taken";
import type { PartQuoteItem } from "@/model/parts/quoteRecords";
import { normalizeArticle } from "./articles";
import { openPartQuotes } from "./queries";

interface AskedLine {
  article: string;
  quantity: number;
}

const linesText = (lines: readonly AskedLine[]) =>
  lines
    .map(({ article, quantity }) => `${normalizeArticle(article)} ${quantity}`)
    .sort()
    .join("\n");

/** Finds a new price request whose answer was lost: one with these lines, made since the press. */
export function askedQuote(lines: readonly AskedLine[]): Taken<PartQuoteItem> {
  const pressedAt = serverNow();
  const text = linesText(lines);
  return taken(openPartQuotes(), (quotes) =>
    quotes.find((quote) => new Date(quote.createdAt) >= pressedAt && linesText(quote.lines) === text),
  );
}
