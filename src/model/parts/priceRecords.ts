import { z } from "zod";
import { instant, uuid } from "../server/fields";

// What is known about prices: from sellers' price lists, from those of own suppliers, from earlier purchases.

const figure = z.number();
const days = z.int().nonnegative();

/** What the market asks for an article. */
export const articlePriceHintSchema = z.strictObject({
  minPrice: figure,
  suppliers: z.int().positive(),
  /** How many of them have it in stock. */
  inStock: z.int().nonnegative(),
  /** 0: from stock. */
  minDeliveryDays: days,
});
export type ArticlePriceHint = z.infer<typeof articlePriceHintSchema>;

/** What an own supplier asks. */
export const ownPriceHintSchema = z.strictObject({
  contactId: uuid,
  name: z.string(),
  price: figure,
  stockQty: figure.nullish(),
  /** 0: from stock. */
  deliveryDays: days.nullish(),
});
export type OwnPriceHint = z.infer<typeof ownPriceHintSchema>;

/** An earlier purchase of an article. */
export const priceHistoryEntrySchema = z.strictObject({
  orderedAt: instant,
  supplier: z.string(),
  /** Per unit. */
  price: figure,
  unit: z.string(),
  analogArticle: z.string().nullish(),
  quoteNumber: z.string(),
});
export type PriceHistoryEntry = z.infer<typeof priceHistoryEntrySchema>;

/** These by article, as `normalizeArticle` writes it. */
export type ByArticle<T> = Readonly<Record<string, T | undefined>>;

/** What a seller's own price list says about a price request. */
export const priceSuggestionSchema = z.strictObject({
  lines: z.array(
    z.strictObject({
      quoteLineId: uuid,
      price: figure,
      analogArticle: z.null(),
      stockQty: figure.nullable(),
      deliveryDays: days.nullable(),
    }),
  ),
  deliveryDays: days,
});
export type PriceSuggestion = z.infer<typeof priceSuggestionSchema>;

/** A supplier of the buyer's own, who need not be on the platform. */
export const supplierContactDtoSchema = z.strictObject({
  id: uuid,
  name: z.string(),
  city: z.string().nullish(),
  /** None: any brand. */
  brands: z.array(z.string()),
  contactName: z.string().nullish(),
  phone: z.string().nullish(),
  email: z.string().nullish(),
  /** Also a company on the platform. */
  inKalvor: z.boolean(),
  priceList: z.strictObject({ count: z.int(), updatedAt: instant }).nullish(),
  /** Of the last 90 days. */
  stats: z
    .strictObject({ invited: z.int(), offers: z.int(), chosen: z.int(), medianHours: figure.nullish() })
    .nullish(),
});
export type SupplierContact = z.infer<typeof supplierContactDtoSchema>;
