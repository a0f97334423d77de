import { z } from "zod";
import { day, instant, uuid } from "../server/fields";
import { priceSuggestionSchema } from "./priceRecords";
import {
  CUSTOMER_APPROVALS,
  PART_OFFER_STATUSES,
  PART_ORDER_STATUSES,
  PARTS_SHOP_STATUSES,
  REPAIR_PURCHASE_STATUSES,
} from "./quoteCodes";
import {
  partOfferDtoSchema,
  partOrderDtoSchema,
  partQuoteDtoSchema,
  partQuoteLineSchema,
} from "./quoteRecords";

// The parts market as others than the buyer see it: the seller, the customer who pays, the engineer who waits.

const text = z.string();
const figure = z.number();

const asked = {
  id: uuid,
  number: text,
  brand: text,
  model: text.nullish(),
  city: text,
  /** The buyer asked this seller in particular. */
  addressed: z.boolean(),
  /** No supplier of the brand delivers to the city. */
  toAll: z.boolean(),
};

export const marketQuoteSchema = z.strictObject({
  ...asked,
  status: partQuoteDtoSchema.shape.status,
  comment: text.nullish(),
  lines: z.array(
    partQuoteLineSchema.pick({ id: true, article: true, name: true, quantity: true, unit: true }),
  ),
  myOffer: partOfferDtoSchema.nullish(),
  /** From the seller's own price list. */
  priceSuggestion: priceSuggestionSchema.nullish(),
  /** Unknown until he has chosen this seller. */
  buyer: z.strictObject({ name: text, contactName: text, phone: text.nullish(), email: text }).nullish(),
  order: partOrderDtoSchema.nullish(),
});
export type MarketQuote = z.infer<typeof marketQuoteSchema>;

export const marketQuoteItemSchema = z.strictObject({
  ...asked,
  createdAt: instant,
  lines: z.array(z.unknown()),
  /** How many lines the seller's own price list has. */
  priceMatches: z.int().nonnegative(),
  myOffer: z.strictObject({ status: z.enum(PART_OFFER_STATUSES), total: figure }).nullish(),
  order: z.strictObject({ status: z.enum(PART_ORDER_STATUSES) }).nullish(),
});
export type MarketQuoteItem = z.infer<typeof marketQuoteItemSchema>;

export const partsShopApplicationSchema = z.strictObject({
  /** Null when nobody has applied. */
  status: z.enum(PARTS_SHOP_STATUSES).nullable(),
  rejectReason: text.nullish(),
  brands: z.array(text),
  cities: z.array(text),
  decidedAt: instant.nullish(),
});
export type PartsShopApplication = z.infer<typeof partsShopApplicationSchema>;

export const marketPriceListStatusSchema = z.strictObject({
  count: z.int().nonnegative(),
  stale: z.boolean(),
  updatedAt: instant.nullish(),
});
export type MarketPriceListStatus = z.infer<typeof marketPriceListStatusSchema>;

export const marketMonthSummarySchema = z.strictObject({
  quotes: z.int(),
  answered: z.int(),
  answeredPercent: figure.nullish(),
  chosen: z.int(),
  turnover: figure,
  medianHours: figure.nullish(),
});
export type MarketMonthSummary = z.infer<typeof marketMonthSummarySchema>;

/** Parts that a contractor found for a customer's repair. */
export const customerPartApprovalSchema = z.strictObject({
  id: uuid,
  number: text,
  contractor: text,
  /** Null when the contractor pays for them himself. */
  approval: z.enum(CUSTOMER_APPROVALS).nullish(),
  rejectReason: text.nullish(),
  delivery: partQuoteDtoSchema.shape.delivery.pick({ kind: true, pickupBy: true, address: true }),
  order: partOrderDtoSchema
    .pick({
      status: true,
      pickupAddress: true,
      paidAt: true,
      paidBy: true,
      paymentConfirmedAt: true,
      payment: true,
    })
    .nullish(),
  lines: z.array(partQuoteLineSchema.omit({ partId: true })),
  offers: z.array(
    partOfferDtoSchema.pick({
      id: true,
      supplier: true,
      lines: true,
      total: true,
      deliveryDays: true,
      priced: true,
      status: true,
      expired: true,
      updatedAt: true,
      validUntil: true,
      previousTerms: true,
      reconfirmRequestedAt: true,
    }),
  ),
  recommendedOfferId: uuid.nullish(),
});
export type CustomerPartApproval = z.infer<typeof customerPartApprovalSchema>;

/** An arrival of ordered parts that the engineer confirms. */
export const engineerPartReceiptDtoSchema = z.strictObject({
  orderId: uuid,
  number: text,
  /** Names the receipt, together with the order. */
  receivedAt: instant,
  parts: z.array(z.strictObject({ name: text, quantity: figure, unit: text })),
  confirmedAt: instant.nullish(),
  photoUrl: text.nullish(),
  canConfirm: z.boolean(),
});
export type EngineerPartReceipt = z.infer<typeof engineerPartReceiptDtoSchema>;

/** A purchased line of a service request. */
export const repairPurchaseSchema = z.strictObject({
  id: uuid,
  quoteId: uuid,
  number: text,
  article: text,
  name: text,
  unit: text,
  ordered: figure,
  received: figure,
  remaining: figure,
  status: z.enum(REPAIR_PURCHASE_STATUSES),
  expectedOn: day.nullish(),
});
export type RepairPurchase = z.infer<typeof repairPurchaseSchema>;
