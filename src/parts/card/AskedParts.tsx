/*
 * Lists the lines of a price request and puts under each one what is known of its price. Hints
 * that come with the quote are looked up by line id, while the buyer's own suppliers and past
 * payments are looked up by article through KnownPrices. All of it becomes Line captions in a
 * single list per part.
 */
import type { PartQuote, PartQuoteLine } from "@/model/parts/quoteRecords";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import { Entries } from "@/ui/Entries";
import { type Line, Lines } from "@/ui/Lines";
import { Section } from "@/ui/Section";
import { ownPriceHintText, priceHintText, priceHistoryText } from "../priceTexts";
import type { KnownPrices } from "./useKnownPrices";

interface Props {
  quote: PartQuote;
  prices: KnownPrices;
}

/** What was asked for, and what it costs elsewhere. */
export function AskedParts({ quote: { lines, priceHints }, prices }: Props) {
  return (
    <Section title="Позиции">
      <Entries of={lines}>
        {(line) => {
          const { id, name, article, quantity, unit, workRequest } = line;
          // Both the hints as a whole and the one for this line may be missing; the list below
          // then gets a falsy entry instead of a caption.
          const hint = priceHints?.[id];
          return (
            <Lines
              of={[
                {
                  text: dots(name, article, workRequest && `для ремонта ${workRequest.number}`),
                  value: `${formatNumber(quantity)} ${unit}`,
                },
                hint && caption(priceHintText(hint)),
                ...knownLines(line, prices),
              ]}
            />
          );
        }}
      </Entries>
    </Section>
  );
}

const caption = (text: string): Line => ({ text, kind: "caption" });

/** Of many own suppliers the first are enough. */
const SHOWN_HINTS = 3;

/**
 * With five own suppliers for an article, three are joined into one caption. The history adds a
 * second caption if it has at least one entry; otherwise false takes its place.
 */
function knownLines({ article }: PartQuoteLine, { own, paid }: KnownPrices): Line[] {
  const history = paid(article);
  return [
    caption(dots(...own(article).slice(0, SHOWN_HINTS).map(ownPriceHintText))),
    history.length > 0 && caption(priceHistoryText(history, shortDay)),
  ];
}

/** The day and month of an instant: "12.03". */
export const shortDay = (instant: string): string => formatDate(instant).slice(0, 5);
