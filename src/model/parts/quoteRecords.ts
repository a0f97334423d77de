import { z } from "zod";
import { REQUEST_STATUSES } from "../requests/requestCodes";
import { day, instant, uuid } from "../server/fields";
import { partExpediteSchema } from "./expedites";
import { articlePriceHintSchema } from "./priceRecords";
import {
  CUSTOMER_APPROVALS,
  EXPEDITED_RECEIPTS,
  PART_COLLECTORS,
  PART_DELIVERIES,
  PART_DELIVERY_COSTS,
  PART_OFFER_AVAILABILITIES,
  PART_OFFER_ORIGINS,
  PART_OFFER_STATUSES,
  PART_ORDER_STATUSES,
  PART_QUOTE_STATUSES,
  PART_SHIP_METHODS,
  RECEIPT_DISCREPANCY_KINDS,
  SUPPLIER_PROMISES,
  SUPPLIER_RESOLUTION_CHOICES,
  SUPPLIER_RESOLUTION_OUTCOMES,
} from "./quoteCodes";

// A price request as its buyer sees it. The server works out every figure in it. A field without a value may also be
// left out.

const text = z.string();
const figure = z.number();
const count = z.int().nonnegative();
const named = z.strictObject({ name: text });
const person = z.strictObject({ fullName: text });
const quoteLink = { id: uuid, number: text };

export const partQuoteLineSchema = z.strictObject({
  id: uuid,
  article: text,
  name: text,
  quantity: figure,
  unit: text,
  /** In the company's catalog. */
  partId: uuid.nullish(),
  /** The repair that this line is for, when the request gathers the parts of several. */
  workRequest: z.strictObject({ number: text }).nullish(),
});
export type PartQuoteLine = z.infer<typeof partQuoteLineSchema>;

/** An own supplier who was asked by link. */
const quoteInviteSchema = z.strictObject({
  id: uuid,
  name: text,
  email: text.nullish(),
  emailedAt: instant.nullish(),
  emailError: z.unknown().optional(),
  answered: z.boolean(),
  /** The page on the web site where he answers. */
  path: text.startsWith("/"),
});
export type QuoteInvite = z.infer<typeof quoteInviteSchema>;

const partOfferLineSchema = z.strictObject({
  quoteLineId: uuid,
  /** Per unit; null where the line is not offered. */
  price: figure.nullish(),
  analogArticle: text.nullish(),
  analogCompatibility: text.nullish(),
  availability: z.enum(PART_OFFER_AVAILABILITIES).nullish(),
  origin: z.enum(PART_OFFER_ORIGINS).nullish(),
});
export type PartOfferLine = z.infer<typeof partOfferLineSchema>;

/** An offer's terms before its last change. */
export const previousPartOfferSchema = z.strictObject({
  validUntil: day.nullable(),
  deliveryDays: count,
  deliveryPrice: figure.nonnegative().nullable(),
  total: figure.nonnegative(),
  lines: z.array(
    z.strictObject({ quoteLineId: uuid, price: figure.nullable(), analogArticle: text.nullable() }),
  ),
});
export type PreviousOfferTerms = z.infer<typeof previousPartOfferSchema>;

/** How fast a supplier answers. */
const supplierStatsSchema = z.strictObject({ medianHours: figure.nullish(), offers90: count });
export type SupplierStats = z.infer<typeof supplierStatsSchema>;

/** How a supplier has delivered to this buyer. */
const deliveryQualitySchema = z.strictObject({
  days: count,
  orders: count,
  onTime: count,
  inFull: count,
  shortages: count,
  returns: count,
  similar: z.strictObject({ orders: count, onTime: count, partial: count }).nullish(),
});
export type DeliveryQuality = z.infer<typeof deliveryQualitySchema>;

export const partOfferDtoSchema = z.strictObject({
  id: uuid,
  status: z.enum(PART_OFFER_STATUSES),
  supplier: named,
  /** From an own supplier, who answered by link. */
  viaLink: z.boolean(),
  supplierStats: supplierStatsSchema.nullish(),
  deliveryQuality: deliveryQualitySchema.nullish(),
  lines: z.array(partOfferLineSchema),
  total: figure,
  /** How many lines have a price. */
  priced: count,
  deliveryDays: count,
  /** Null when delivery is in the prices. */
  deliveryPrice: figure.nullish(),
  deliveryCostMode: z.enum(PART_DELIVERY_COSTS).nullish(),
  /** Measured against the day on which the parts are needed, if ordered today. */
  deliveryFit: z.strictObject({ fits: z.boolean(), estimatedOn: day }).nullish(),
  validUntil: day.nullish(),
  expired: z.boolean(),
  previousTerms: previousPartOfferSchema.nullish(),
  reconfirmRequestedAt: instant.nullish(),
  expedite: partExpediteSchema.nullish(),
  comment: text.nullish(),
  /** The offer's version. */
  updatedAt: instant,
});
export type PartOffer = z.infer<typeof partOfferDtoSchema>;

const partOrderLineSchema = z.strictObject({
  quoteLineId: uuid,
  article: text,
  name: text,
  unit: text,
  ordered: figure,
  received: figure,
  returned: figure,
});
export type PartOrderLine = z.infer<typeof partOrderLineSchema>;

/** What the buyer asked of the supplier about a discrepancy, and what came of it. */
const discrepancyResolutionSchema = z.strictObject({
  requested: z.enum(SUPPLIER_RESOLUTION_CHOICES),
  note: text.nullish(),
  /** Null until the supplier has decided. */
  outcome: z.enum(SUPPLIER_RESOLUTION_OUTCOMES).nullish(),
  promiseOn: day.nullish(),
  response: text.nullish(),
  decidedAt: instant.nullish(),
  /** The supplier is not on the platform: the buyer records what he answers and does. */
  external: z.boolean(),
  promiseStatus: z.enum(SUPPLIER_PROMISES).nullish(),
  fulfillmentNote: text.nullish(),
  fulfilledAt: instant.nullish(),
  remindedOn: day.nullish(),
  canRemind: z.boolean(),
});
export type DiscrepancyResolution = z.infer<typeof discrepancyResolutionSchema>;

const receiptDiscrepancySchema = z.strictObject({
  id: uuid,
  quoteLineId: uuid,
  kind: z.enum(RECEIPT_DISCREPANCY_KINDS),
  quantity: figure,
  reason: text,
  photoUrl: text.nullish(),
  /** When the parts that were set aside went back to the supplier. */
  returnedAt: instant.nullish(),
  resolution: discrepancyResolutionSchema.nullish(),
});
export type ReceiptDiscrepancy = z.infer<typeof receiptDiscrepancySchema>;

/** The agreed early delivery of an order. */
const expeditedReceiptSchema = z.strictObject({
  dueOn: day,
  lines: z.array(
    z.strictObject({
      quoteLineId: uuid,
      article: text,
      name: text,
      unit: text,
      status: z.enum(EXPEDITED_RECEIPTS),
      promised: figure,
      received: figure,
      remaining: figure,
    }),
  ),
});

export const partOrderDtoSchema = z.strictObject({
  status: z.enum(PART_ORDER_STATUSES),
  /** The buyer closed it with parts missing; the rest will not come. */
  closedShort: z.boolean(),
  total: figure.nullish(),
  /** What was received less what was returned. */
  base: figure.nullish(),
  warehouse: z.strictObject({ id: uuid, name: text }).nullish(),
  lines: z.array(partOrderLineSchema),
  shippedAt: instant.nullish(),
  waybill: text.nullish(),
  shipMethod: z.enum(PART_SHIP_METHODS).nullish(),
  carrier: text.nullish(),
  trackNumber: text.nullish(),
  shipComment: text.nullish(),
  pickupAddress: text.nullish(),
  receivedAt: instant.nullish(),
  returnedAt: instant.nullish(),
  /** Who took the parts over for the service request, past the stock. */
  siteReceivedBy: person.nullish(),
  paidAt: instant.nullish(),
  paidBy: text.nullish(),
  /** By the supplier. */
  paymentConfirmedAt: instant.nullish(),
  /** A payment through the platform; only its presence counts. */
  payment: z.looseObject({}).nullish(),
  expeditedReceipt: expeditedReceiptSchema.nullish(),
  receiptDiscrepancies: z.array(receiptDiscrepancySchema).optional(),
});
export type PartOrder = z.infer<typeof partOrderDtoSchema>;

export const partQuoteDtoSchema = z.strictObject({
  ...quoteLink,
  status: z.enum(PART_QUOTE_STATUSES),
  brand: text,
  model: text.nullish(),
  city: text,
  createdAt: instant,
  request: z.strictObject({ number: text, status: z.enum(REQUEST_STATUSES) }).nullish(),
  /** The one supplier that was asked. */
  target: named.nullish(),
  /** Every supplier of the city sees it, since none of the brand delivers there. */
  toAll: z.boolean(),
  delivery: z.strictObject({
    kind: z.enum(PART_DELIVERIES),
    address: text.nullish(),
    pickupBy: z.enum(PART_COLLECTORS).nullish(),
    receiver: person.nullish(),
  }),
  /** The customer who approves the parts. */
  customer: z
    .strictObject({ approval: z.enum(CUSTOMER_APPROVALS), name: text, rejectReason: text.nullish() })
    .nullish(),
  invites: z.array(quoteInviteSchema),
  lines: z.array(partQuoteLineSchema),
  offers: z.array(partOfferDtoSchema),
  order: partOrderDtoSchema.nullish(),
  /** By the line's id. */
  priceHints: z.record(uuid, articlePriceHintSchema).nullish(),
  /** The day on which the parts are needed; "REPAIR" when the repair's plan says so. */
  offerDeadline: z.strictObject({ on: day, source: text }).nullish(),
  /** Orders made line by line from several offers. */
  split: z
    .strictObject({
      /** Set on such an order's own price request. */
      source: z.strictObject(quoteLink).nullish(),
      orders: z.array(
        z.strictObject({
          ...quoteLink,
          supplier: text,
          status: z.enum(PART_ORDER_STATUSES),
          lineIds: z.array(uuid),
        }),
      ),
    })
    .nullish(),
  /** The price request for what did not come. */
  shortageFollowUp: z.strictObject(quoteLink).nullish(),
  deliveryDate: z
    .strictObject({ originalOn: day, revisedOn: day.nullable(), reason: text.nullish() })
    .nullish(),
});
export type PartQuote = z.infer<typeof partQuoteDtoSchema>;

/** An entry of the buyer's list. */
export const partQuoteItemSchema = partQuoteDtoSchema
  .pick({
    id: true,
    number: true,
    brand: true,
    model: true,
    city: true,
    status: true,
    createdAt: true,
    target: true,
    toAll: true,
    lines: true,
  })
  .extend({
    offers: z.array(partOfferDtoSchema.pick({ status: true, priced: true, total: true }).loose()),
    order: partOrderDtoSchema.pick({ status: true, closedShort: true }).loose().nullish(),
  })
  .loose();
export type PartQuoteItem = z.infer<typeof partQuoteItemSchema>;

/** A supplier's promise that the buyer still follows. */
export const supplierPromiseSchema = z.strictObject({
  id: uuid,
  quoteId: uuid,
  number: text,
  part: text,
  outcome: z.enum(SUPPLIER_RESOLUTION_CHOICES),
  promiseOn: day,
  status: z.enum(SUPPLIER_PROMISES),
});
export type SupplierPromise = z.infer<typeof supplierPromiseSchema>;

/** A planned part of an open repair that can join a purchase for several. */
export const purchaseCandidateSchema = z.strictObject({
  id: uuid,
  requestId: uuid,
  requestNumber: text,
  partId: uuid.nullable(),
  article: text,
  name: text,
  quantity: figure,
  unit: text,
});
export type PurchaseCandidate = z.infer<typeof purchaseCandidateSchema>;
