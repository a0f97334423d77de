/*
 * Keeps the fixed facts that customers see about each company that makes offers, and works out its
 * rating. The facts are a table by company key, filled from shared defaults where a company has
 * little to tell. The rating is computed on each call from the sample reviews and from those left
 * on deals in the world, so a new review counts at once.
 */
import type { ContractorReview } from "@/model/exchange/exchangeDeals";
import type { CustomerOffer, ExchangeRating } from "@/model/exchange/listings";
import { sampleId } from "../sampleId";
import type { World } from "../world";
import type { CompanyKey } from "./companies";

type Contractor = CustomerOffer["contractor"];
/**
 * The part of an offer's contractor that can stand in a fixed table. The rating is left out, since
 * it depends on the world.
 */
type Shown = Pick<
  Contractor,
  "requisitesComplete" | "since" | "closedJobs" | "arrivals" | "profile" | "specialization"
>;

/**
 * Used as it is by two companies and spread by the others, so its lists are shared and must not be
 * changed in place.
 */
const NO_SPECIALIZATION: Contractor["specialization"] = {
  about: null,
  foundedYear: null,
  brands: [],
  equipmentKinds: [],
  workKinds: [],
  cities: [],
};
/**
 * The spread is shallow: an entry that gives engineers replaces the whole group and must state
 * each count. figures({ closedTotal: 21 }) keeps the default of one engineer.
 */
const figures = (more: Partial<Contractor["profile"]>): Contractor["profile"] => ({
  confirmedForBrand: false,
  knowsBrand: false,
  badges: [],
  closedTotal: 0,
  arrivalHours: null,
  returnRate: null,
  engineers: { engineers: 1, attested: [], experienced10: 0, experienced5: 0 },
  ...more,
});

/** What customers learn of the companies that make offers. */
export const CONTRACTORS: Record<CompanyKey, Shown> = {
  service: {
    requisitesComplete: true,
    since: "2024-03-11T08:00:00.000Z",
    closedJobs: 14,
    arrivals: { onTime: 5, total: 6 },
    profile: figures({
      knowsBrand: true,
      closedTotal: 310,
      arrivalHours: 5,
      returnRate: 0.03,
      engineers: { engineers: 4, attested: [], experienced10: 2, experienced5: 1 },
    }),
    specialization: {
      ...NO_SPECIALIZATION,
      foundedYear: 2009,
      brands: ["Горан", "Тайгар"],
      workKinds: ["Гидравлика", "Трансмиссия и ходовая"],
    },
  },
  solo: {
    requisitesComplete: false,
    since: "2026-02-02T08:00:00.000Z",
    closedJobs: 2,
    profile: figures({ closedTotal: 21 }),
    specialization: NO_SPECIALIZATION,
  },
  factory: {
    requisitesComplete: true,
    since: "2023-09-01T08:00:00.000Z",
    closedJobs: 3,
    profile: figures({
      confirmedForBrand: true,
      badges: [{ kind: "OEM_CERTIFIED", brand: "Горан", by: "MANUFACTURER" }],
      closedTotal: 800,
      arrivalHours: 30,
      returnRate: 0.01,
      engineers: {
        engineers: 4,
        attested: [{ brand: "Горан", count: 4 }],
        experienced10: 3,
        experienced5: 1,
      },
    }),
    specialization: { ...NO_SPECIALIZATION, brands: ["Горан"] },
  },
  fleet: {
    requisitesComplete: false,
    since: "2025-01-15T08:00:00.000Z",
    closedJobs: 0,
    profile: figures({}),
    specialization: NO_SPECIALIZATION,
  },
};

/**
 * The number makes both the id and the month, so it must be unique and from 1 to 9: 5 gives
 * 2026-05-12. The time for editing ends at the moment of creation, and a review without a reply
 * gets null as the time of reply.
 */
const review = (number: number, rating: number, comment: string | null, reply: string | null = null) => {
  const createdAt = `2026-0${number}-12T09:00:00.000Z`;
  return {
    id: sampleId("review", number),
    rating,
    comment,
    customer: "АО «Мостоотряд-9»",
    createdAt,
    editableUntil: createdAt,
    reply,
    repliedAt: reply && createdAt,
    hidden: null,
  } satisfies ContractorReview;
};

const REVIEWS: { readonly [C in CompanyKey]?: ContractorReview[] } = {
  service: [
    review(5, 5, "Приехали на час раньше, всё показали."),
    review(4, 4, "Сделали хорошо, но ждали деталь.", "Спасибо! Деталь теперь держим на складе."),
  ],
  factory: [review(3, 5, null)],
};

/** From the reviews of the sample and of the deals made since. */
export function ratingOf(world: World, company: CompanyKey): ExchangeRating {
  // A deal's review is taken only from the request that the deal itself names on the contractor's
  // side, so a deal that is also held by another request counts once.
  const own = world.requests.flatMap(({ deal, id }) =>
    deal?.contractors.id === id && deal.contractors.company === company && deal.review ? [deal.review] : [],
  );
  const all = [...own, ...(REVIEWS[company] ?? [])];
  // Hidden reviews are left out of the average and the count, but remain in the recent list.
  const counted = all.filter(({ hidden }) => !hidden);
  const sum = counted.reduce((total, { rating }) => total + rating, 0);
  // The two sample reviews of the service give (5 + 4) / 2 = 4.5 until deals add more. With none
  // counted the average is null, as 0 / 0 would be NaN.
  return { average: counted.length > 0 ? sum / counted.length : null, count: counted.length, recent: all };
}
