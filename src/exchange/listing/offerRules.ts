import { hasKept } from "@/core/taken";
import type { ExchangeListing, Offer } from "@/model/exchange/listings";
import type { OfferScope } from "@/model/requests/actParts";
import { readNumber, withComma } from "@/model/text/decimals";
import { formatDateTimeInput } from "@/model/time/dateInput";
import { isSameMoment, readMoment } from "../typedMoments";

type Listing = Pick<ExchangeListing, "mode" | "wantedStartAt" | "customer">;

export interface OfferInput {
  /** Left out where the customer has named his own. */
  price?: number | null;
  startAt: string | null;
  durationHours: number | null;
  comment: string;
  scope: OfferScope;
}

const NO_SCOPE: OfferScope = { diagnostics: "", travel: "", work: "", parts: "" };

/** The form's texts: of the offer to change, or of a new one. Times are the customer's. */
export const offerTexts = ({ wantedStartAt, customer }: Listing, offer: Offer | null) => ({
  price: offer ? withComma(offer.price) : "",
  startAt: formatDateTimeInput(offer?.startAt ?? wantedStartAt, customer.timeZone),
  durationHours: offer ? withComma(offer.durationHours) : "",
  comment: offer?.comment ?? "",
  ...NO_SCOPE,
  ...offer?.scope,
});
export type OfferTyped = ReturnType<typeof offerTexts>;

export const hasTyped = (typed: OfferTyped, texts: OfferTyped): boolean =>
  (Object.keys(texts) as (keyof OfferTyped)[]).some((name) => typed[name] !== texts[name]);

/** What is sent, or null while the texts can't be. */
export function offerBody(typed: OfferTyped, listing: Listing, offer: Offer | null): OfferInput | null {
  const { diagnostics, travel, work, parts, comment } = typed;
  const { mode, customer, wantedStartAt } = listing;
  const startAt = readMoment(typed.startAt, customer.timeZone, offer?.startAt ?? wantedStartAt);
  const durationHours = readNumber(typed.durationHours);
  const price = readNumber(typed.price);
  if (startAt === undefined || typeof durationHours !== "number") return null;
  if (mode === "OFFERS" && typeof price !== "number") return null;
  return {
    ...(mode === "OFFERS" && { price }),
    startAt,
    durationHours,
    comment,
    scope: { diagnostics, travel, work, parts },
  };
}

/** Whether the server has taken what was sent. A withdrawn offer keeps its terms, and promises nothing. */
export const holdsOffer = (
  offer: Offer,
  { price = offer.price, startAt, durationHours, comment, scope }: OfferInput,
): boolean =>
  offer.status !== "WITHDRAWN" &&
  offer.price === price &&
  offer.durationHours === durationHours &&
  isSameMoment(offer.startAt, startAt) &&
  hasKept(offer, { comment }) &&
  hasKept(offer.scope, scope);
