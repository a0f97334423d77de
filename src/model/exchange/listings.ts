import { z } from "zod";
import { COMPANY_MODES } from "../company/companies";
import type { EngineersSummary } from "../company/contractorProfile";
import { offerScopeSchema } from "../requests/actParts";
import { PRIORITIES, REQUEST_TYPES } from "../requests/requestCodes";
import { instant, uuid } from "../server/fields";
import type { CredentialKind } from "../staff/credentials";
import { LISTING_MODES, OFFER_STATUSES } from "./exchange";
import type { ContractorReview } from "./exchangeDeals";

const count = z.int().nonnegative();

/** A contractor's offer. */
export const offerDtoSchema = z.strictObject({
  scope: offerScopeSchema.optional(),
  id: uuid,
  price: z.number().nonnegative(),
  startAt: instant,
  durationHours: z.number().positive(),
  comment: z.string().nullable(),
  status: z.enum(OFFER_STATUSES),
  /** The offer's version. */
  updatedAt: instant,
  /** The contractor's own request, made when the offer won. */
  contractorRequest: z.strictObject({ id: uuid, number: z.string() }).nullable(),
});
export type Offer = z.infer<typeof offerDtoSchema>;

/** A listing as contractors see it. */
export const exchangeListingSchema = z.strictObject({
  id: uuid,
  customer: z.strictObject({
    name: z.string(),
    mode: z.enum(COMPANY_MODES),
    /** The listing's times are shown in this zone. */
    timeZone: z.string(),
    rating: z.strictObject({ average: z.number(), count }).nullable(),
  }),
  type: z.enum(REQUEST_TYPES),
  priority: z.enum(PRIORITIES),
  title: z.string(),
  description: z.string(),
  equipment: z.strictObject({
    kind: z.string(),
    manufacturer: z.string(),
    model: z.string(),
    engineHours: z.number().nullable(),
    underWarranty: z.boolean(),
  }),
  problemPhotoIds: z.array(uuid),
  city: z.string(),
  /** When it is disclosed. */
  repairAddress: z.string().nullable(),
  wantedStartAt: instant.nullable(),
  mode: z.enum(LISTING_MODES),
  price: z.number().nullable(),
  offersUntil: instant,
  publishedAt: instant,
  /** Offers are being taken now. */
  open: z.boolean(),
  offersCount: count,
  myOffer: offerDtoSchema.nullable(),
  direct: z.boolean(),
  /** Until then only this contractor may make an offer. */
  priorityUntil: instant.optional(),
  /** The customer asks this contractor, his reserve, for a fresh price and start. */
  reserveRound: z.boolean().optional(),
  customerPayment: z
    .strictObject({ mode: z.enum(["PREPAY", "AFTER_ACCEPTANCE"]), text: z.string() })
    .nullable(),
  kalvorFeePercent: z.number().nullable(),
});
export type ExchangeListing = z.infer<typeof exchangeListingSchema>;

export const exchangeListingPageSchema = z.strictObject({
  items: z.array(exchangeListingSchema),
  total: count,
  page: z.int().positive(),
  pageSize: z.int().positive(),
});
export type ExchangeListingPage = z.infer<typeof exchangeListingPageSchema>;

export interface ExchangeRating {
  average: number | null;
  count: number;
  recent: ContractorReview[];
}

export interface ContractorFigures {
  /** For the brand of the listing's machine. */
  confirmedForBrand: boolean;
  /** The contractor's own profile names that brand. */
  knowsBrand: boolean;
  badges: { kind: CredentialKind; brand: string; by?: string | null }[];
  closedTotal: number;
  arrivalHours: number | null;
  returnRate: number | null;
  engineers: EngineersSummary;
}

/** An object that the server may extend, so only its being one is checked. */
function anyObject<T extends object>() {
  return z.custom<T>(
    (value) => typeof value === "object" && value !== null && !Array.isArray(value),
    "объект",
  );
}

const offeringContractorSchema = z.strictObject({
  id: uuid.nullable(),
  name: z.string(),
  mode: z.enum(COMPANY_MODES),
  phone: z.string().nullable(),
  inn: z.string().nullable(),
  requisitesComplete: z.boolean(),
  /** On the platform. */
  since: instant,
  closedJobs: count,
  availability: z.strictObject({ paused: z.boolean(), availableFrom: instant.nullable() }).optional(),
  arrivals: z.strictObject({ onTime: count, total: z.int().positive() }).optional(),
  rating: anyObject<ExchangeRating>(),
  profile: anyObject<ContractorFigures>(),
  specialization: z.strictObject({
    about: z.string().nullable(),
    foundedYear: z.int().nullable(),
    brands: z.array(z.string()),
    equipmentKinds: z.array(z.string()),
    workKinds: z.array(z.string()),
    cities: z.array(z.string()),
  }),
});

/** The offers of a listing as its customer sees them. */
export const customerOffersSchema = z.array(offerDtoSchema.extend({ contractor: offeringContractorSchema }));
export type CustomerOffer = z.infer<typeof customerOffersSchema>[number];
