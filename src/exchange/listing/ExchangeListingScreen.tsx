/*
 * Shows a contractor one exchange listing in full and ends with the block for the company's own
 * offer. The screen loads the listing by the id in the route and passes the same record down to
 * each section, so the sections fetch no listing of their own. A priority window adds a section
 * with its deadline and a way to decline. Only the terms follow the clock, to keep the time left
 * for offers current.
 */
import { useQuery } from "@tanstack/react-query";
import { useLocalSearchParams } from "expo-router";
import { Text } from "react-native";
import { PhotoStrip } from "@/media/PhotoStrip";
import { LISTING_MODE_LABELS } from "@/model/exchange/exchange";
import type { ExchangeListing } from "@/model/exchange/listings";
import { offersLeftLabel } from "@/model/exchange/listingTexts";
import { customerRatingSummaryText } from "@/model/exchange/ratings";
import { formatRub } from "@/model/money/roubles";
import { PRIORITY_LABELS, REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTimeIn } from "@/model/time/dates";
import { Group } from "@/ui/Group";
import { Lines } from "@/ui/Lines";
import { Loaded } from "@/ui/Loaded";
import { Screen } from "@/ui/Screen";
import { Section } from "@/ui/Section";
import { Spinner } from "@/ui/Spinner";
import { useTheme } from "@/ui/theme";
import { useMinute } from "@/ui/useMinute";
import { customerLine, machineName } from "../feed/cardRules";
import { exchangeListing } from "../queries";
import { OfferBlock } from "./OfferBlock";
import { PriorityDecline } from "./PriorityDecline";

/** A customer's request as contractors see it, with the company's own offer for it. */
export function ExchangeListingScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  // The one query feeds both the pull to refresh and the loading states, so refreshing renews all
  // the sections together.
  const listing = useQuery(exchangeListing(id));
  // The sections are rendered inside the `Loaded` callback and can therefore rely on a complete
  // listing. The priority deadline is given in the customer's time zone, not the reader's.
  return (
    <Screen refresh={[listing]}>
      <Loaded of={listing} wait={<Spinner />} missing="Заявка снята с биржи или недоступна" retry="Повторить">
        {(data) => (
          <>
            <Head listing={data} />
            <Fault listing={data} />
            <Machine listing={data} />
            <Terms listing={data} />
            {data.priorityUntil && (
              <Section title="Приоритетный отклик">
                <Lines of={[`До ${formatDateTimeIn(data.priorityUntil, data.customer.timeZone)}`]} />
                <PriorityDecline listingId={data.id} />
              </Section>
            )}
            <OfferBlock listing={data} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}

interface Props {
  listing: ExchangeListing;
}

function Head({ listing }: Props) {
  const { text } = useTheme();
  const { type, priority, city, title, customer, repairAddress } = listing;
  // A missing rating or repair address is stated in words instead of being left out, so the
  // contractor can tell that the fact is not known.
  return (
    <Group>
      <Text style={text.caption}>{dots(REQUEST_TYPE_LABELS[type], PRIORITY_LABELS[priority], city)}</Text>
      <Text role="heading" style={text.title}>
        {title}
      </Text>
      <Lines
        of={[
          customerLine(listing),
          {
            text: customer.rating
              ? customerRatingSummaryText(customer.rating)
              : "Рейтинг заказчика пока недоступен",
            kind: "secondary",
          },
          { text: `Адрес ремонта: ${repairAddress ?? "не указан"}`, kind: "secondary" },
        ]}
      />
    </Group>
  );
}

function Fault({ listing: { id, description, problemPhotoIds } }: Props) {
  // The listing carries only photo ids, so the addresses are built here under the listing's own
  // path: listing "a" with photo "b" gives "/api/v1/exchange/listings/a/photos/b". The strip is
  // left out when there are no ids.
  const photos = problemPhotoIds.map((photoId) => ({
    id: photoId,
    url: `/api/v1/exchange/listings/${id}/photos/${photoId}`,
  }));
  return (
    <Section title="Что случилось">
      <Lines of={[description]} />
      {photos.length > 0 && <PhotoStrip photos={photos} />}
    </Section>
  );
}

function Machine({ listing }: Props) {
  const { engineHours, underWarranty } = listing.equipment;
  // Null engine hours get their own wording here, while the feed card simply omits them. Zero
  // counts as a known value and is printed.
  return (
    <Section title="Техника">
      <Lines
        of={[
          machineName(listing),
          {
            text: dots(
              engineHours === null ? "Моточасы не указаны" : `${formatNumber(engineHours)} мото·ч`,
              underWarranty && "на гарантии",
            ),
            kind: "secondary",
          },
        ]}
      />
    </Section>
  );
}

function Terms({ listing }: Props) {
  // Calling the clock hook here, and not in the screen, limits the regular re-rendering to this
  // section.
  const now = useMinute();
  const { mode, price, wantedStartAt, open, offersUntil, offersCount, customerPayment, customer } = listing;
  // `open` is checked before the deadline is worded, as on the feed card, so a closed listing
  // never shows time left.
  const left = open ? `Отклики: ${offersLeftLabel(offersUntil, now)}` : "Приём откликов закрыт";
  // In OFFERS mode a price is only a guide and gets the prefix "ориентир", whereas the feed card
  // leaves it out altogether. A null price leaves just the mode's title. The wanted start is in
  // the customer's time zone, where the work begins. Payment terms are shown whenever they exist,
  // but only PREPAY carries the warning tone.
  return (
    <Section title="Условия">
      <Lines
        of={[
          dots(
            LISTING_MODE_LABELS[mode].title,
            price !== null && `${mode === "OFFERS" ? "ориентир " : ""}${formatRub(price)}`,
          ),
          wantedStartAt && `Начать: ${formatDateTimeIn(wantedStartAt, customer.timeZone)}`,
          { text: `${left} · откликов ${offersCount}`, kind: "secondary" },
          customerPayment && {
            text: customerPayment.text,
            kind: "secondary",
            ...(customerPayment.mode === "PREPAY" && { tone: "warn" }),
          },
        ]}
      />
    </Section>
  );
}
