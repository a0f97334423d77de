import { z } from "zod";
import { COMPANY_MODES } from "../company/companies";
import { REQUEST_STATUSES } from "../requests/requestCodes";
import { instant, uuid } from "../server/fields";
import { COMPLAINT_STATUSES, CONTRACT_CHANGE_STATUSES, LISTING_MODES, LISTING_STATUSES } from "./exchange";

const namedSchema = z.strictObject({ id: uuid, name: z.string() });

/** The service agreement that a request runs under. */
export const requestAgreementSchema = z.strictObject({
  id: uuid,
  /** The other party. */
  name: z.string(),
  phone: z.string().nullable(),
  /** The contractor works outside the platform. */
  external: z.boolean(),
  number: z.string().nullable(),
  responseHours: z.number().nullable(),
  laborRate: z.number().nullable(),
});
export type RequestAgreement = z.infer<typeof requestAgreementSchema>;

/** A request's listing on the exchange as its customer sees it. */
export const listingSummarySchema = z.strictObject({
  id: uuid,
  status: z.enum(LISTING_STATUSES),
  /** Offers are being taken now. */
  open: z.boolean(),
  mode: z.enum(LISTING_MODES),
  price: z.number().nullable(),
  city: z.string(),
  wantedStartAt: instant.nullable(),
  offersUntil: instant,
  publishedAt: instant,
  offersCount: z.int().nonnegative(),
  /** The only contractor that the listing is addressed to. */
  target: namedSchema.nullable(),
  reserveOfferId: uuid.optional(),
  /** The customer may now ask the reserve contractor for fresh terms. */
  reserveReady: z.boolean().optional(),
  /** The customer is asking for updated prices and start times. */
  reserveRound: z.boolean().optional(),
  /** Until then only this service may make an offer. */
  priority: z.strictObject({ until: instant, service: namedSchema }).optional(),
});
export type ListingSummary = z.infer<typeof listingSummarySchema>;

/** A proposed change of a deal's price or planned date; what is none stays as it is. */
export const contractChangeDtoSchema = z.strictObject({
  id: uuid,
  price: z.number().nullable(),
  plannedAt: instant.nullable(),
  previousPrice: z.number().nullable(),
  previousPlannedAt: instant.nullable(),
  comment: z.string(),
  status: z.enum(CONTRACT_CHANGE_STATUSES),
  proposedBy: z.string(),
  createdAt: instant,
  decidedBy: z.string().nullable(),
  decidedAt: instant.nullable(),
  decisionComment: z.string().nullable(),
});
export type ContractChange = z.infer<typeof contractChangeDtoSchema>;

/** The customer's review of a contractor's work. */
export const contractorReviewDtoSchema = z.strictObject({
  id: uuid,
  rating: z.int().min(1).max(5),
  comment: z.string().nullable(),
  customer: z.string(),
  createdAt: instant,
  editableUntil: instant,
  /** The contractor's. */
  reply: z.string().nullable(),
  repliedAt: instant.nullable(),
  hidden: z.strictObject({ at: instant, reason: z.string() }).nullable(),
});
export type ContractorReview = z.infer<typeof contractorReviewDtoSchema>;

/** The contractor's complaint about a review. */
export const reviewComplaintDtoSchema = z.strictObject({
  id: uuid,
  status: z.enum(COMPLAINT_STATUSES),
  reason: z.string(),
  createdAt: instant,
  decidedAt: instant.nullable(),
  decisionComment: z.string().nullable(),
});
export type ReviewComplaint = z.infer<typeof reviewComplaintDtoSchema>;

/** The contractor's own request for the job, as far as the customer sees it. */
const contractorRequestSchema = z.strictObject({
  number: z.string(),
  status: z.enum(REQUEST_STATUSES),
  assignee: z.strictObject({ fullName: z.string(), phone: z.string().nullable() }).nullable(),
  engineerReport: z.string().nullable(),
  engineerHours: z.number().nullable(),
  equipmentHoursAtWork: z.number().nullable(),
  completedAt: instant.nullable(),
  parts: z.array(
    z.strictObject({
      name: z.string(),
      article: z.string().nullable(),
      quantity: z.number(),
      unit: z.string(),
    }),
  ),
  photos: z.array(z.strictObject({ id: uuid, url: z.string() })),
  act: z.strictObject({ number: z.string() }).nullable(),
});

/** The exchange contractor as the customer sees it. */
export const requestContractorInfoSchema = z.strictObject({
  company: z.strictObject({
    id: uuid,
    name: z.string(),
    mode: z.enum(COMPANY_MODES),
    phone: z.string().nullable(),
  }),
  price: z.number().nullable(),
  /** The promised arrival. */
  promisedAt: instant.nullable(),
  dispatcherContact: z.strictObject({ fullName: z.string(), phone: z.string() }).nullish(),
  request: contractorRequestSchema.nullable(),
  changes: z.array(contractChangeDtoSchema),
  review: contractorReviewDtoSchema.nullable(),
  /** Why no review can be left now. */
  reviewBlocked: z.string().nullable(),
});
export type RequestContractorInfo = z.infer<typeof requestContractorInfoSchema>;

/** The customer's side of a deal as the contractor sees it. */
export const requestSourceInfoSchema = z.strictObject({
  customer: z.strictObject({ name: z.string(), phone: z.string().nullable() }),
  /** Of the customer's request. */
  number: z.string(),
  price: z.number().nullable(),
  /** The customer expects an estimate before the work. */
  estimateExpected: z.boolean(),
  changes: z.array(contractChangeDtoSchema),
  review: contractorReviewDtoSchema.nullable(),
  reviewComplaint: reviewComplaintDtoSchema.nullable(),
});
export type RequestSourceInfo = z.infer<typeof requestSourceInfoSchema>;
