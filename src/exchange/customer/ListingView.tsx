/*
 * Shows an open listing to its customer: the terms, the next step, the offers and the button to
 * withdraw. The listing comes from the request, while the offers have a query of their own, so the
 * terms can be read before the offers arrive. Sorting and comparing are local to the list and
 * change nothing on the server.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Text } from "react-native";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { becomes } from "@/core/taken";
import { LISTING_MODE_LABELS, OFFER_SORT_CHOICES, type OfferSort } from "@/model/exchange/exchange";
import type { ListingSummary } from "@/model/exchange/exchangeDeals";
import type { CustomerOffer } from "@/model/exchange/listings";
import { exchangeCustomerNextStep, offersLeftLabel } from "@/model/exchange/listingTexts";
import { sortOffers } from "@/model/exchange/offers";
import { formatRub } from "@/model/money/roubles";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { requestDetail } from "@/requests/queries";
import { ChangeButton } from "@/ui/ChangeButton";
import { Choice } from "@/ui/Choice";
import { Entries } from "@/ui/Entries";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { exchangeKeys, requestOffers } from "../queries";
import { OfferRow } from "./OfferRow";
import { WithdrawButton } from "./WithdrawButton";

interface Props {
  request: RequestDetail;
  /**
   * The request's own listing, passed separately because the caller has already made sure that
   * there is one.
   */
  listing: ListingSummary;
}

/** A request on the exchange, with what contractors offer for it. */
export function ListingView({ request, listing }: Props) {
  const { text } = useTheme();
  // Until the offers arrive, the heading falls back on the count in the listing. Afterwards the
  // loaded array decides, even when it is empty.
  const offers = useQuery(requestOffers(request.id));
  return (
    <>
      <Terms requestId={request.id} listing={listing} offers={offers.data} />
      <Text role="heading" style={text.heading}>
        Отклики · {offers.data?.length ?? listing.offersCount}
      </Text>
      <Loaded
        of={offers}
        missing="Не удалось загрузить. Проверьте связь"
        retry="Повторить"
        empty="Откликов пока нет"
      >
        {(data) => <Offers request={request} offers={data} />}
      </Loaded>
      <WithdrawButton asks requestId={request.id} />
    </>
  );
}

interface TermsProps {
  requestId: string;
  listing: ListingSummary;
  /**
   * Undefined until the query has data, which is not the same as an empty list of offers.
   */
  offers: readonly CustomerOffer[] | undefined;
}

/**
 * A price of 0 is shown and only null is left out. While a service has the first window,
 * `priority` adds both the line naming it and the button that opens the market early. That change
 * counts as done when the request no longer has a priority, and then the line and the button go
 * too.
 */
function Terms({ requestId, listing, offers }: TermsProps) {
  // Serves only the label of the time left. Whether offers are still taken is decided by the
  // listing's `open`, not by comparing this with `offersUntil`.
  const now = useMinute();
  const { mode, price, city, open, offersUntil, priority } = listing;
  const until = formatDateTime(offersUntil);
  return (
    <>
      <Lines
        of={[
          dots(LISTING_MODE_LABELS[mode].title, price !== null && formatRub(price), city),
          open
            ? { text: `Отклики: ${offersLeftLabel(offersUntil, now)}, до ${until}`, kind: "secondary" }
            : { text: `Приём откликов завершён ${until}`, kind: "secondary", tone: "warn" },
          priority &&
            `Первое окно для сервиса ${priority.service.name} · до ${formatDateTime(priority.until)}`,
        ]}
      />
      {priority && (
        <ChangeButton
          secondary
          title="Открыть биржу сейчас"
          send={() => api(at("requests", requestId, "listing", "open-market"), { method: "POST" })}
          taken={() => becomes(requestDetail(requestId), (seen) => !seen.listing?.priority)}
          refresh={[["requests"], exchangeKeys.all]}
        />
      )}
      <Lines of={[exchangeCustomerNextStep(listing, offers)]} />
    </>
  );
}

/**
 * Sorting covers all the offers, comparing asks for at least two active ones. Of three offers with
 * one active, the order can be chosen, but there is no button to compare.
 */
function Offers({ request, offers }: { request: RequestDetail; offers: readonly CustomerOffer[] }) {
  const [sort, setSort] = useState<OfferSort>("price");
  // Stays set when the active offers drop below two. Rows are compact only if `hasChoice` holds as
  // well, so they return to full profiles although the button to switch back is gone.
  const [compares, setCompares] = useState(false);
  const hasChoice = offers.filter(({ status }) => status === "ACTIVE").length > 1;
  return (
    <>
      {offers.length > 1 && (
        <Choice
          filters
          spoken="Порядок откликов"
          value={sort}
          options={OFFER_SORT_CHOICES}
          onChange={(chosen) => setSort(chosen)}
        />
      )}
      {hasChoice && (
        <PrimaryButton
          secondary
          title={compares ? "Показать полные профили" : "Сравнить отклики"}
          onPress={() => setCompares(!compares)}
        />
      )}
      {/* The button below takes back the whole listing, not the last offer. */}
      <Entries apart of={sortOffers(offers, sort)}>
        {(offer) => <OfferRow offer={offer} request={request} compact={compares && hasChoice} />}
      </Entries>
    </>
  );
}
