import { hasKept } from "@/core/taken";
import { EXCHANGE_LIMITS, type ListingMode } from "@/model/exchange/exchange";
import type { ListingSummary } from "@/model/exchange/exchangeDeals";
import { cityFromAddress } from "@/model/exchange/listingTexts";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { readNumber } from "@/model/text/decimals";
import { formatDateTimeInput } from "@/model/time/dateInput";
import { tooShort } from "@/ui/tooShort";
import { isSameMoment, readMoment } from "../typedMoments";

export interface PublishListingInput {
  mode: ListingMode;
  /** Roubles. */
  price: number | null;
  city: string;
  wantedStartAt: string | null;
  /** How long offers are taken. */
  offersHours: number;
  /** The customer's own service that is asked first. */
  priorityCompanyId?: string;
}

export const OFFER_WINDOWS = [
  { value: "4", label: "4 ч" },
  { value: "12", label: "12 ч" },
  { value: "24", label: "1 дн" },
  { value: "72", label: "3 дн" },
];

export const firstTexts = ({ site, plannedAt }: Pick<RequestDetail, "site" | "plannedAt">) => ({
  mode: "OFFERS",
  price: "",
  city: cityFromAddress(site.address),
  wantedStartAt: formatDateTimeInput(plannedAt),
  offersHours: String(EXCHANGE_LIMITS.DEFAULT_OFFERS_HOURS),
  /** None: straight to the whole exchange. */
  priorityCompanyId: "",
});
export type PublishTyped = ReturnType<typeof firstTexts>;

/** What is sent, or null while the texts can't be. */
export function publishBody(typed: PublishTyped): PublishListingInput | null {
  const { mode, city, offersHours, priorityCompanyId } = typed;
  const price = readNumber(typed.price);
  const wantedStartAt = readMoment(typed.wantedStartAt);
  if (price === undefined || wantedStartAt === undefined || tooShort(city, 2)) return null;
  return {
    mode: mode as ListingMode,
    price,
    city,
    wantedStartAt,
    offersHours: Number(offersHours),
    ...(priorityCompanyId && { priorityCompanyId }),
  };
}

/** Whether a listing is as it was sent. The time for offers only begins once the customer's own service has answered. */
export function isPublished(listing: ListingSummary, sent: PublishListingInput): boolean {
  const { mode, price, city, wantedStartAt, offersHours, priorityCompanyId } = sent;
  const { priority, publishedAt, offersUntil } = listing;
  const hours = (Date.parse(offersUntil) - Date.parse(publishedAt)) / 3_600_000;
  return (
    hasKept(listing, { mode, price, city }) &&
    isSameMoment(listing.wantedStartAt, wantedStartAt) &&
    priority?.service.id === priorityCompanyId &&
    (!!priority || Math.round(hours) === offersHours)
  );
}
