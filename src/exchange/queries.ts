import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  CustomerOffer,
  ExchangeListing,
  ExchangeListingPage,
  ExchangeRating,
} from "@/model/exchange/listings";
import { LIMITS } from "@/model/server/limits";
import type { ExchangeAvailability } from "./availability/availability";
import type { DeclineSummaryRow, PriorityConnection, PriorityWindow } from "./priority/priorityRecords";

const POLL_MS = 30_000;

export type FeedScope = "open" | "mine" | "priority";
export type DeclinePeriod = "7" | "30" | "90";

/** The keys that changes name when they refresh what the exchange's screens show. */
export const exchangeKeys = {
  all: ["exchange"],
  /** Of every request. */
  priorityServices: ["exchange", "priority-services"],
} as const;

export const exchangeFeed = (scope: FeedScope) =>
  read<ExchangeListingPage>(["exchange", "feed", scope], at("exchange", "listings"), {
    query: { scope, pageSize: LIMITS.MAX_PAGE_SIZE },
    refetchInterval: scope === "priority" && POLL_MS,
  });

export const exchangeListing = (id: string) =>
  read<ExchangeListing>(["exchange", "listing", id], at("exchange", "listings", id), {
    refetchInterval: ({ state }) => (state.data?.priorityUntil ? POLL_MS : false),
  });

/** What contractors offer for the customer's request. */
export const requestOffers = (requestId: string) =>
  read<CustomerOffer[]>(["exchange", "offers", requestId], at("requests", requestId, "offers"), {
    refetchInterval: POLL_MS,
    // Also when the card comes to the front again.
    refetchOnMount: "always",
  });

export const exchangeAvailability = () =>
  read<ExchangeAvailability>(["exchange", "availability"], at("exchange", "availability"));

/** Of one request's listing, or of all listings that the company was offered first. */
export const priorityWindows = (requestId?: string) =>
  read<PriorityWindow[]>(
    requestId ? ["exchange", "priority-windows", requestId] : ["exchange", "priority-windows"],
    requestId ? at("requests", requestId, "listing", "priority-windows") : at("exchange", "priority-windows"),
    { refetchInterval: POLL_MS },
  );

export const declineSummary = (days: DeclinePeriod) =>
  read<DeclineSummaryRow[]>(
    ["exchange", "priority-decline-summary", days],
    at("exchange", "priority-decline-summary"),
    { query: { days } },
  );

/** The customer's own services to which the request may go first. */
export const priorityServices = (requestId: string) =>
  read<{ id: string; name: string }[]>(
    [...exchangeKeys.priorityServices, requestId],
    at("requests", requestId, "listing", "priority-services"),
  );

export const priorityConnections = () =>
  read<PriorityConnection[]>(["priority-connections"], at("priority-connections"));

export const ownRating = () => read<ExchangeRating>(["exchange", "rating"], at("exchange", "rating"));
