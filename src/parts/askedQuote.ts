import { appears, hasKept, type Taken } from "@/core/taken";
import type { PartQuoteInput } from "@/model/parts/quoteBodies";
import type { PartQuoteItem } from "@/model/parts/quoteRecords";
import { normalizeCity, sameBrand } from "@/model/text/tags";
import { normalizeArticle } from "./articles";
import { openPartQuotes } from "./queries";

interface AskedLine {
  article: string;
  quantity: unknown;
}

interface Asked extends Pick<PartQuoteInput, "brand" | "model" | "city"> {
  lines: readonly AskedLine[];
  /** The only one who is asked. */
  supplier?: string | undefined;
}

const linesText = (lines: readonly AskedLine[]) =>
  lines
    .map(({ article, quantity }) => `${normalizeArticle(article)} ${quantity}`)
    .sort()
    .join("\n");

/** A new price request shows in the buyer's list. `name` says what it is for: the list is one for all. */
export const askedQuote = (
  name: string,
  { brand, model, city, lines, supplier }: Asked,
): Taken<PartQuoteItem> =>
  appears(
    name,
    openPartQuotes(),
    (quotes) => quotes,
    (quote) =>
      sameBrand(quote.brand, brand) &&
      hasKept(quote, { model }) &&
      normalizeCity(quote.city) === normalizeCity(city) &&
      linesText(quote.lines) === linesText(lines) &&
      (!supplier || !quote.target || quote.target.name === supplier),
  );
