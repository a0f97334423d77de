/*
 * Builds the listings that the exchange starts with, from requests already in the world: one with
 * three offers, one with a fixed price paid in advance whose first window was declined, and one
 * first shown to a single service. All times are relative to the start of the demo, so the sample
 * does not age.
 */
import type { ExchangeAvailability } from "@/exchange/availability/availability";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import { COMPANIES, type CompanyKey } from "./companies";
import { type Listing, newListing, newOffer } from "./listings";

const HOUR = 3_600_000;

export function sampleExchange({ requests }: World) {
  // Read once, so that all times here agree. `morning(2)` sets the UTC hour to 24 × 2 + 3 = 51,
  // which rolls over to 03:00 two days ahead.
  const now = Date.now();
  const at = (hours: number) => new Date(now + hours * HOUR).toISOString();
  /** 10:00 at the quarry. */
  const morning = (days: number) => new Date(new Date(now).setUTCHours(24 * days + 3, 0, 0, 0)).toISOString();
  const wanted = (title: string) => requests.find((request) => request.title === title)!;
  // `filter` makes a new array, so reversing it leaves the world's requests in order. The last
  // draft comes first.
  const drafts = requests
    .filter(({ company, status }) => company === "factory" && status === "DRAFT")
    .reverse();
  const all: Listing[] = [
    newListing(
      {
        request: wanted("Замена уплотнений бортового редуктора"),
        city: "Красноярск",
        price: 90_000,
        wantedStartAt: morning(2),
        offers: [
          newOffer("service", {
            price: 96_000,
            startAt: morning(2),
            durationHours: 10,
            comment: "Приедем со своим краном-манипулятором.",
            scope: {
              diagnostics: "Осмотр второго редуктора",
              travel: "Дорога и суточные",
              work: "Снятие, замена уплотнений, установка",
              parts: "",
            },
          }),
          newOffer("solo", { price: 74_500, startAt: morning(4), durationHours: 16 }),
          newOffer("factory", { price: 118_000, startAt: morning(3), durationHours: 8 }),
        ],
      },
      now - 5 * HOUR,
    ),
    newListing({
      request: drafts[0]!,
      city: "Первоуральск",
      mode: "FIXED_PRICE",
      price: 45_000,
      prepaid: true,
      offersHours: 72,
      window: {
        company: "service",
        until: at(-1),
        end: "DECLINED",
        openedAt: at(-2),
        declineReason: "NO_ENGINEER",
      },
    }),
    newListing({ request: drafts[1]!, city: "Первоуральск", first: "service" }),
  ];
  // Replaces the generated ids with ones numbered from 1, so they depend only on the position in
  // the list.
  all.forEach((listing, index) => {
    listing.id = sampleId("listing", index + 1);
  });
  // Each company gets an object of its own, as a later change is written straight into it.
  const availability = Object.fromEntries(
    (Object.keys(COMPANIES) as CompanyKey[]).map((key) => [
      key,
      { paused: false, availableFrom: null, timeZone: COMPANIES[key].timeZone },
    ]),
  ) as Record<CompanyKey, ExchangeAvailability>;
  return {
    /** The newest first. */
    all,
    /** The latest of each request, by its id. */
    listings: new Map(all.map((listing) => [listing.request.id, listing])),
    availability,
  };
}
