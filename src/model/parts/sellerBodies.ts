/*
 * Zod schemas that check and normalise what arrives around price requests: a seller's offer, its
 * shipment, a buyer's own supplier contact, and what parts shops send. Field rules come first and
 * turn absent prices into null. The cross-field rules of offers and shipments then compare those
 * values and attach each message to the path of a field. The exported input types describe a body
 * before parsing, so fields with a default may still be missing there.
 */
import { z } from "zod";
import { fromText, optionalText } from "../server/bodyFields";
import { day, uuid } from "../server/fields";
import {
  PART_DELIVERY_COSTS,
  PART_OFFER_AVAILABILITIES,
  PART_OFFER_ORIGINS,
  PART_SHIP_METHODS,
} from "./quoteCodes";
import { writtenReason } from "./stockFields";

// What sellers send about a price request, what buyers keep about their own suppliers, and the parts shops.

const roubles = (max: number) => fromText(z.number().min(0).max(max)).nullable().default(null);

/**
 * A line left without a price stays in the offer with price null. A price of 0 counts as offered,
 * because the checks below compare with null.
 */
const offeredLine = z.object({
  quoteLineId: uuid,
  /** Null where the line is not offered. */
  price: roubles(100_000_000),
  analogArticle: optionalText(100),
  analogCompatibility: optionalText(500),
  availability: z.enum(PART_OFFER_AVAILABILITIES).nullish(),
  origin: z.enum(PART_OFFER_ORIGINS).nullish(),
});

/** A seller's offer, or its update. */
export const partOfferSchema = z
  .object({
    /** Price and availability hold until then. */
    validUntil: day.nullish(),
    deliveryDays: fromText(z.int("Целое число дней").min(0).max(365)),
    deliveryPrice: roubles(10_000_000),
    comment: optionalText(1000),
    pickupAddress: optionalText(300),
    deliveryCostMode: z.enum(PART_DELIVERY_COSTS).nullish(),
    lines: z
      .array(offeredLine)
      .min(1)
      .max(50)
      .refine((lines) => lines.some(({ price }) => price !== null), "Укажите цену хотя бы одной позиции"),
  })
  .superRefine(({ deliveryCostMode: mode, deliveryPrice, lines }, context) => {
    // The rest arguments become the issue's path, so a fault in the third line's analogue is
    // reported at lines.2.analogArticle.
    const refuse = (message: string, ...path: (string | number)[]) =>
      context.addIssue({ code: "custom", path, message });
    if (mode === "SEPARATE" && deliveryPrice === null) refuse("Укажите стоимость доставки", "deliveryPrice");
    // Even a delivery price of 0 is refused here, as only null means that none was given. Without
    // a mode neither delivery check applies.
    if ((mode === "BUYER" || mode === "INCLUDED") && deliveryPrice !== null)
      refuse("Для выбранного условия отдельная цена доставки не нужна", "deliveryPrice");
    for (const [index, { price, origin, analogArticle }] of lines.entries()) {
      // A line with price null may name ANALOG without an article, since nothing is offered in it.
      if (origin === "ANALOG" && price !== null && !analogArticle)
        refuse("Укажите артикул аналога", "lines", index, "analogArticle");
      // Unlike the check above, this one also covers unpriced lines, and it marks the origin
      // rather than the article.
      if (origin === "ORIGINAL" && analogArticle)
        refuse("Выберите «Аналог» или уберите артикул аналога", "lines", index, "origin");
    }
  });
export type PartOfferInput = z.input<typeof partOfferSchema>;

/**
 * The carrier's name is demanded for CARRIER alone; with another method, or none, it may stay
 * empty.
 */
export const partShipSchema = z
  .object({
    waybill: optionalText(100),
    trackNumber: optionalText(100),
    comment: optionalText(500),
    method: z.enum(PART_SHIP_METHODS).nullable().default(null),
    carrier: optionalText(60),
    pickupAddress: optionalText(300),
  })
  .refine(({ method, carrier }) => method !== "CARRIER" || carrier, {
    path: ["carrier"],
    error: "Укажите транспортную компанию",
  });
export type PartShipInput = z.input<typeof partShipSchema>;

/** None: any brand. */
const brands = z.array(z.string().trim().min(1).max(60)).max(30).default([]);

/** A supplier of the buyer's own, who need not be on the platform. */
export const supplierContactSchema = z.object({
  name: z.string().trim().min(2, "Укажите название").max(200),
  city: optionalText(100),
  brands,
  contactName: optionalText(200),
  email: z
    .string()
    .trim()
    .toLowerCase()
    .max(200)
    .refine((text) => !text || z.email().safeParse(text).success, "Проверьте адрес почты")
    .transform((text) => text || null)
    .nullable()
    .default(null),
  phone: optionalText(40),
  note: optionalText(500),
});
export type SupplierContactInput = z.input<typeof supplierContactSchema>;

/** A company that is no dealer asks to get price requests all the same. */
export const partsShopSchema = z.object({ brands });
export const partsShopRejectSchema = z.object({ reason: writtenReason });

export const partsMarketQuerySchema = z.object({ scope: z.enum(["open", "mine"]).default("open") });
