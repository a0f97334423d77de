/*
 * Draws one offer with its terms, its price for every line asked, its sums and its validity, and
 * lets the buyer choose it. Two flags govern the actions: isOpen says whether the quote can still
 * be acted on, and isActive adds that this offer is still standing. The choosing itself belongs to
 * the parent, whose change is passed in and run with the offer. OfferedLine pairs each asked line
 * with the offered one and compares its price with the last one paid.
 */
import { Text } from "react-native";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import type { PartOffer, PartQuote, PartQuoteLine } from "@/model/parts/quoteRecords";
import { Card } from "@/ui/Card";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { useTheme } from "@/ui/theme";
import type { Change } from "@/ui/useChange";
import { OfferValidity } from "../OfferValidity";
import { partOfferLineTerms } from "../offerRules";
import { PartExpedite } from "../PartExpedite";
import { priceVsLast } from "../priceTexts";
import { partQuote } from "../queries";
import { isAskedToConfirm } from "../validityRules";
import { shortDay } from "./AskedParts";
import { offeredPart, sumLines, supplierLines, termLines } from "./quoteTexts";
import type { KnownPrices } from "./useKnownPrices";

interface Props {
  quote: PartQuote;
  offer: PartOffer;
  prices: KnownPrices;
  editable: boolean;
  /**
   * One change serves all the cards, so while one offer is being chosen the button on every card
   * is busy.
   */
  choose: Change<PartOffer>;
}

/** One supplier's offer: how he delivers, what he asks, how long it holds. */
export function OfferCard({ quote, offer, prices, editable, choose }: Props) {
  const { text } = useTheme();
  const { id, status, lines, offerDeadline, customer, split } = quote;
  // While the customer decides, the buyer leaves the offers as they are.
  const isOpen = editable && status === "OPEN" && customer?.approval !== "PENDING";
  // Asking to reconfirm needs no more than this, so it stays possible for an expired offer.
  // Choosing also requires that the offer has not expired and that the quote is not already split
  // into orders.
  const isActive = isOpen && offer.status === "ACTIVE";
  return (
    <Card frame={offer.status === "ACCEPTED" ? "safe" : "iron"}>
      <Group>
        <Text role="heading" style={text.heading}>
          {offer.supplier.name}
        </Text>
        <Lines of={supplierLines(offer)} />
      </Group>
      <PartExpedite id={id} offer={offer} lines={lines} editable={isOpen} deadline={offerDeadline?.on} />
      <Lines of={termLines(offer)} />
      {lines.map((line) => (
        <OfferedLine key={line.id} asked={line} offer={offer} prices={prices} />
      ))}
      <Lines of={sumLines(offer, lines.length)} />
      <OfferValidity
        offer={offer}
        lines={lines}
        action={
          isActive
            ? {
                path: at("part-quotes", id, "offers", offer.id, "reconfirm"),
                taken: becomes(partQuote(id), ({ offers }) => isAskedToConfirm(offers, offer.id)),
              }
            : undefined
        }
      />
      {isActive && !split?.orders.length && !offer.expired && (
        <PrimaryButton
          title="Выбрать"
          spoken={`Выбрать: ${offer.supplier.name}`}
          busy={choose.busy}
          onPress={() => choose.run(offer)}
        />
      )}
    </Card>
  );
}

interface LineProps extends Pick<Props, "offer" | "prices"> {
  asked: PartQuoteLine;
}

function OfferedLine({ asked, offer, prices }: LineProps) {
  // A supplier may leave lines out; offered is then undefined, and the line is still shown as
  // asked.
  const offered = offer.lines.find(({ quoteLineId }) => quoteLineId === asked.id);
  // An analog is another part, so its price is not compared with what was paid for the asked
  // article.
  const price = offered?.analogArticle ? null : offered?.price;
  // The loose comparison catches both the null of an analog and the undefined of a line not
  // offered, while a price of 0 would still be compared.
  const change = price == null ? null : priceVsLast(price, prices.paid(asked.article), shortDay);
  const terms = offered ? partOfferLineTerms(offered) : "";
  // The second row appears if there are terms or a comparison. A change of 5 percent is toned
  // "warn"; one of 0 or -5 percent, or none at all, is "safe".
  return (
    <Group>
      <Row {...offeredPart(asked, offered)} />
      {(!!terms || change) && (
        <Row label={terms} value={change?.text ?? ""} tone={change && change.percent > 0 ? "warn" : "safe"} />
      )}
    </Group>
  );
}
