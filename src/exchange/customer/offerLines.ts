/*
 * Turns a customer's view of an offer into lines of text, with no state and no requests of its
 * own. The compact row uses the comparison lines, while the full profile puts the trust lines
 * above the rating and the term lines below it. Entries may be falsy where a fact is missing,
 * which lets each condition sit inline in the array.
 */
import { contractorProfileLine } from "@/company/contractor/contractorRules";
import { COMPANY_MODE_LABELS } from "@/model/company/companies";
import type { CustomerOffer } from "@/model/exchange/listings";
import {
  contractorSpecializationLines,
  contractorTrustLine,
  offerBrandExperience,
  ratingLabel,
} from "@/model/exchange/offers";
import { withComma } from "@/model/text/decimals";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";

const hours = ({ durationHours }: CustomerOffer) => `${withComma(durationHours)} ч`;

/** What tells offers apart at a glance. */
export function comparedLines(offer: CustomerOffer): Line[] {
  // The start time and duration belong to the offer itself, while availability describes the
  // contractor and may be absent.
  const { contractor, startAt } = offer;
  const { availability } = contractor;
  // The last two entries are independent: a paused contractor without `availableFrom` gets only
  // the pause line, and one with both gets two lines.
  return [
    `Начнёт ${formatDateTime(startAt)} · ${hours(offer)}`,
    { text: ratingLabel(contractor.rating), kind: "secondary" },
    { text: offerBrandExperience(offer), kind: "secondary" },
    availability?.availableFrom && {
      text: `Новые выезды с ${formatDateTime(availability.availableFrom)}`,
      kind: "secondary",
    },
    availability?.paused && { text: "Новые отклики на паузе", kind: "secondary" },
  ];
}

/** What speaks for the contractor, above the reviews. */
export function trustLines({ contractor }: CustomerOffer): Line[] {
  const { profile, arrivals, id, requisitesComplete } = contractor;
  // The brand claim appears only while it is unconfirmed, worded as the contractor's own.
  // Incomplete requisites add the warn tone to the trust line; when they are complete, spreading
  // false adds nothing. Arrivals of 4 on time out of 5 read "4 из 5".
  return [
    profile.knowsBrand &&
      !profile.confirmedForBrand && {
        text: "работает с этой маркой — со слов исполнителя",
        kind: "secondary",
      },
    { text: contractorProfileLine(profile), kind: "secondary" },
    {
      text: contractorTrustLine(contractor, id !== null),
      kind: "secondary",
      ...(!requisitesComplete && { tone: "warn" }),
    },
    arrivals && {
      text: `По вашим заявкам за год вовремя: ${arrivals.onTime} из ${arrivals.total} прибытий`,
      kind: "secondary",
    },
  ];
}

/** What he works on, and when he would come. */
export const termLines = (offer: CustomerOffer): Line[] => [
  ...contractorSpecializationLines(offer.contractor.specialization).map(
    (text) => ({ text, kind: "secondary" }) as const,
  ),
  dots(
    COMPANY_MODE_LABELS[offer.contractor.mode].title,
    `начнёт ${formatDateTime(offer.startAt)}`,
    hours(offer),
  ),
];
