/*
 * Words a listing for its card in the feed. `cardLines` builds the whole card from the listing and
 * a given time, and the two small helpers are shared with the listing's own screen, so both name
 * the machine and the customer alike.
 */
import { COMPANY_MODE_LABELS } from "@/model/company/companies";
import { OFFER_STATUS_LABELS } from "@/model/exchange/exchange";
import type { ExchangeListing } from "@/model/exchange/listings";
import { offersLeftLabel } from "@/model/exchange/listingTexts";
import { formatRub } from "@/model/money/roubles";
import { REQUEST_TYPE_LABELS } from "@/model/requests/requestCodes";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";

/**
 * The order is kind, manufacturer, model, separated by single spaces.
 */
export const machineName = ({ equipment }: ExchangeListing): string =>
  [equipment.kind, equipment.manufacturer, equipment.model].join(" ");

export const customerLine = ({ customer }: ExchangeListing): string =>
  dots(customer.name, COMPANY_MODE_LABELS[customer.mode].title);

/** What the feed says of a listing. */
export function cardLines(listing: ExchangeListing, now: Date): Line[] {
  const { title, type, city, myOffer, priorityUntil, equipment, customerPayment, mode, price } = listing;
  // `open` decides the wording, not a comparison of `offersUntil` with the clock: a closed listing
  // with 3 offers reads "приём закрыт · откликов 3" whatever its deadline.
  const { open, offersUntil, offersCount } = listing;
  const { engineHours } = equipment;
  // The order here is the order on the card. The company's own offer adds its status to the
  // caption, and a priority window adds a warning above the title. Engine hours of zero are shown,
  // as only null hides them. The sum appears for FIXED_PRICE alone; in any other mode the card
  // says offers are awaited, even if the listing carries a price.
  return [
    {
      text: dots(REQUEST_TYPE_LABELS[type], city, myOffer && OFFER_STATUS_LABELS[myOffer.status]),
      kind: "caption",
    },
    priorityUntil && {
      text: `Первое окно · ${offersLeftLabel(priorityUntil, now)}`,
      kind: "secondary",
      tone: "warn",
    },
    { text: title, kind: "heading" },
    {
      text: dots(machineName(listing), engineHours !== null && `${formatNumber(engineHours)} мото·ч`),
      kind: "secondary",
    },
    { text: customerLine(listing), kind: "secondary" },
    customerPayment?.mode === "PREPAY" && { text: customerPayment.text, kind: "secondary", tone: "warn" },
    {
      text: mode === "FIXED_PRICE" ? formatRub(price) : "Ждут предложений",
      value: {
        text: `${open ? offersLeftLabel(offersUntil, now) : "приём закрыт"} · откликов ${offersCount}`,
        kind: "caption",
      },
    },
  ];
}
