import type { PRIORITY_WINDOW_END_LABELS, PriorityDeclineReason } from "@/model/exchange/exchange";

/** The time in which a customer's own service alone could make an offer. */
export interface PriorityWindow {
  listingId: string;
  /** Of the request. */
  title: string;
  publishedAt: string;
  dueAt: string;
  end: keyof typeof PRIORITY_WINDOW_END_LABELS;
  /** To the whole exchange. */
  openedAt?: string;
  firstOfferAt?: string;
  /** From the publishing to the first offer. */
  firstOfferMinutes?: number;
  declineReason?: PriorityDeclineReason;
}

export interface DeclineSummaryRow {
  reason: PriorityDeclineReason;
  count: number;
}

/** A customer's link to its own service, which sees its listings first. */
export interface PriorityConnection {
  id: string;
  /** The service's. */
  name: string;
  disabled: boolean;
}
