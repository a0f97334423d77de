/*
 * Shows the offers for a quote, narrows them to those that meet the deadline if the buyer wishes,
 * and takes the buyer's choice. The choice is one change shared by all cards: it asks, posts the
 * offer with the version seen, and counts as taken when that offer is ACCEPTED in the quote. While
 * the quote is open and not yet sent to everyone, it can also be widened to all suppliers of the
 * city.
 */
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { PartQuoteChoice } from "@/model/parts/quoteBodies";
import type { PartOffer, PartQuote } from "@/model/parts/quoteRecords";
import { ChangeButton } from "@/ui/ChangeButton";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useChange } from "@/ui/useChange";
import { choiceQuestion, offeredReplacements } from "../offerRules";
import { partQuote } from "../queries";
import { OfferCard } from "./OfferCard";
import { deadlineText } from "./quoteTexts";
import type { KnownPrices } from "./useKnownPrices";

interface Props {
  quote: PartQuote;
  prices: KnownPrices;
  editable: boolean;
}

/** The suppliers' offers, of which the buyer takes one. */
export function Offers({ quote, prices, editable }: Props) {
  const { text } = useTheme();
  const [onlyInTime, setOnlyInTime] = useState(false);
  const { id, status, toAll, offers, offerDeadline: deadline, lines } = quote;
  // The question is built from the offer and the asked lines, so it can speak of this very offer
  // before anything is sent.
  const choose = useChange({
    ask: (offer: PartOffer) => choiceQuestion(offer, lines),
    send: (offer) => {
      const { id: offerId, updatedAt } = offer;
      // An offer with replacements needs its version a second time as analogOfferVersion, which
      // ties the consent to analogs to the offer as it was shown. Without replacements the spread
      // of false adds no field.
      const hasAnalogs = offeredReplacements(offer, lines).length > 0;
      const body: PartQuoteChoice = {
        offerId,
        offerUpdatedAt: updatedAt,
        ...(hasAnalogs && { analogOfferVersion: updatedAt }),
      };
      return api(at("part-quotes", id, "choose"), { method: "POST", body });
    },
    // It is not enough that some offer was accepted: the id must match too, or a colleague's
    // choice of another supplier would pass for this one.
    taken: ({ id: offerId }) =>
      becomes<PartQuote>(partQuote(id), (now) =>
        now.offers.some((offer) => offer.id === offerId && offer.status === "ACCEPTED"),
      ),
    refresh: [["part-quotes"], ["requests"]],
    // The message waits for the change to be done, since it tells the buyer that the supplier now
    // gets his contacts.
    done: () => void tell("Поставщик выбран", "Он получит ваши контакты и свяжется по счёту и отгрузке"),
  });
  // Without a deadline the switch has no effect, as there is nothing to fit. With it on, an offer
  // lacking deliveryFit drops out like one that comes late: of three offers with fits true, fits
  // false and no deliveryFit, one remains.
  const shown = deadline && onlyInTime ? offers.filter(({ deliveryFit }) => deliveryFit?.fits) : offers;
  return (
    <>
      {offers.length === 0 && <Text style={text.secondary}>Предложений пока нет — придут уведомлением.</Text>}
      {editable && status === "OPEN" && !toAll && (
        <ChangeButton
          secondary
          title="Отправить всем поставщикам города"
          send={() => api(at("part-quotes", id, "widen"), { method: "POST" })}
          taken={() => becomes<PartQuote>(partQuote(id), (now) => now.toAll)}
          refresh={[["part-quotes"]]}
        />
      )}
      {deadline && offers.length > 0 && (
        <>
          <Text style={text.caption}>{deadlineText(deadline)}</Text>
          <PrimaryButton
            secondary
            title={onlyInTime ? "Показать все предложения" : "Только успевают к сроку"}
            onPress={() => setOnlyInTime(!onlyInTime)}
          />
          {shown.length === 0 && <Text style={text.secondary}>К этой дате подходящих предложений нет.</Text>}
        </>
      )}
      {shown.map((offer) => (
        <OfferCard
          key={offer.id}
          quote={quote}
          offer={offer}
          prices={prices}
          editable={editable}
          choose={choose}
        />
      ))}
    </>
  );
}
