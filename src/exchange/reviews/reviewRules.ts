import type { ContractorReview } from "@/model/exchange/exchangeDeals";
import type { RequestDetail } from "@/model/requests/requestDetail";

/** A review is the customer's to change for some days. */
const isOpen = (review: Pick<ContractorReview, "editableUntil"> | null, now: Date): boolean =>
  !review || Date.parse(review.editableUntil) > now.getTime();

/** Whether the customer may leave his review now, or change it. */
export const mayReview = ({ review, reviewBlocked }: NonNullable<RequestDetail["contractor"]>, now: Date) =>
  reviewBlocked === null && isOpen(review, now);

/** What the contractor may still do about a review of his work. */
export function answersTo({ review, reviewComplaint }: NonNullable<RequestDetail["source"]>) {
  return {
    reply: !!review && !review.reply,
    complain: !!review && !review.hidden && reviewComplaint?.status !== "OPEN",
  };
}
