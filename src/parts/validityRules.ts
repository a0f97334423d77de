/*
 * Decides what is said about how long an offer holds and whether its supplier can be asked to
 * confirm it. The state is read from the offer's own fields: expiry, the time of a request to
 * confirm, and the earlier terms.
 */
import type { Taken } from "@/core/taken";
import type { PartOffer, PartQuoteLine } from "@/model/parts/quoteRecords";
import { dots } from "@/model/text/texts";
import type { Line } from "@/ui/Lines";
import { type OfferTerms, partOfferTermChanges } from "./offerRules";

export type ValidOffer = OfferTerms & Pick<PartOffer, "validUntil" | "expired" | "reconfirmRequestedAt">;

/** Where the supplier is asked to confirm an old offer, and how that shows. */
export interface AskToConfirm {
  path: string;
  taken: Taken;
}

/**
 * One request at a time: once its time is set, asking again is refused while it stays there.
 */
export const canAskToConfirm = ({ expired, reconfirmRequestedAt }: ValidOffer): boolean =>
  expired && !reconfirmRequestedAt;

/** Whether this one of the offers waits for the supplier to confirm it. */
export const isAskedToConfirm = (
  offers: readonly Pick<PartOffer, "id" | "reconfirmRequestedAt">[],
  offerId: string,
): boolean => offers.some(({ id, reconfirmRequestedAt }) => id === offerId && !!reconfirmRequestedAt);

export function validityLines(
  offer: ValidOffer,
  lines: readonly Pick<PartQuoteLine, "id" | "article">[],
): Line[] {
  const { validUntil, expired, previousTerms, reconfirmRequestedAt } = offer;
  // Differences between the earlier and the present terms, as texts such as "Сумма 90 → 100 ₽".
  // None of them beside existing `previousTerms` means the supplier confirmed without a change.
  const changes = partOfferTermChanges(offer, lines);
  const caption = (text: string): Line => ({ text, kind: "caption" });
  // Parts that do not apply stay in the array as empty values. The waiting line needs an expired
  // offer too, so a request time on one that still holds shows nothing.
  return [
    validUntil && {
      text: dots(expired ? "Срок истёк" : "Цена и наличие до", validUntil),
      kind: "caption",
      tone: expired ? "warn" : undefined,
    },
    previousTerms && caption(changes.length > 0 ? "Условия обновлены" : "Цена и наличие подтверждены"),
    ...changes.map(caption),
    expired && !!reconfirmRequestedAt && caption("Ждём подтверждения поставщика"),
  ];
}
