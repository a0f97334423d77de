import { z } from "zod";
import { fromText, optionalText } from "../server/bodyFields";
import { checkedInstant, day, dayForm, instantWithOffset, unique, uuid } from "../server/fields";
import {
  PART_COLLECTORS,
  PART_DELIVERIES,
  RECEIPT_DISCREPANCY_KINDS,
  RECEIPT_DISCREPANCY_LIMIT,
  SUPPLIER_RESOLUTION_CHOICES,
  SUPPLIER_RESOLUTION_OUTCOMES,
} from "./quoteCodes";
import { lineQuantity, MOVED_MAX, movedQuantity, stockLotCodeSchema, writtenReason } from "./stockFields";

// What buyers send about a price request and its order, and customers about the parts picked for them.

const MAX_LINES = 50;

const optionalId = uuid.nullable().default(null);

/** Only the form of the day counts. */
const neededBy = z
  .string()
  .trim()
  .refine((text) => !text || dayForm.safeParse(text).success, "Дата в формате ГГГГ-ММ-ДД")
  .transform((text) => text || null)
  .nullable()
  .default(null);

const contactIds = z.array(uuid).max(20, "Не больше 20 поставщиков");

const askedLine = z.object({
  /** The repair that this line is for, when one purchase gathers the parts of several. */
  workRequestId: uuid.optional(),
  partId: optionalId,
  article: z.string().trim().min(1, "Укажите артикул").max(100),
  name: z.string().trim().min(1, "Укажите наименование").max(200),
  unit: z.string().trim().min(1).max(20).default("шт"),
  quantity: lineQuantity,
});

/** A new price request. */
export const partQuoteSchema = z
  .object({
    requestId: optionalId,
    brand: z.string().trim().min(1, "Укажите марку").max(60),
    model: optionalText(100),
    city: z.string().trim().min(1, "Укажите город доставки").max(100),
    neededBy,
    comment: optionalText(1000),
    /** The one supplier that is asked. */
    targetCompanyId: optionalId,
    /** Own suppliers, who get a link. */
    contactIds: contactIds.default([]),
    deliveryKind: z.enum(PART_DELIVERIES).default("WAREHOUSE"),
    deliveryAddress: optionalText(300),
    receiverId: optionalId,
    pickupBy: z.enum(PART_COLLECTORS).nullable().default(null),
    lines: z.array(askedLine).min(1, "Добавьте хотя бы одну позицию").max(MAX_LINES),
  })
  .superRefine(({ lines, requestId, deliveryKind, deliveryAddress }, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    const isShared = lines.some(({ workRequestId }) => workRequestId);
    if (isShared && (requestId || deliveryKind !== "WAREHOUSE"))
      refuse("deliveryKind", "Общий запрос по ремонтам принимают на склад");
    if (deliveryKind === "SITE" && !deliveryAddress) refuse("deliveryAddress", "Укажите адрес объекта");
  });
export type PartQuoteInput = z.input<typeof partQuoteSchema>;

export const partQuoteInvitesSchema = z.object({ contactIds: contactIds.min(1, "Выберите поставщиков") });

/** One offer for everything that was asked. */
export const partQuoteChooseSchema = z.object({
  offerId: uuid,
  /** The offer as it was on the screen. */
  offerUpdatedAt: instantWithOffset.optional(),
  /** The same, when the user has agreed to analogs in it. */
  analogOfferVersion: instantWithOffset.optional(),
});
export type PartQuoteChoice = z.input<typeof partQuoteChooseSchema>;

const ofQuoteLine = { quoteLineId: uuid };
const lineKey = ({ quoteLineId }: { quoteLineId: string }) => quoteLineId;

/** Offers chosen line by line; each becomes an order. */
export const partQuoteSplitSchema = z.object({
  lines: unique(
    z.object({
      ...ofQuoteLine,
      offerId: uuid,
      offerUpdatedAt: instantWithOffset,
      acceptAnalog: z.boolean().optional(),
    }),
    MAX_LINES,
    lineKey,
    "Позиция повторяется",
  ).min(1),
});
export type PartQuoteSplit = z.input<typeof partQuoteSplitSchema>;

/** The same order once more. */
export const partQuoteRepeatSchema = z.object({
  lines: z
    .array(
      z.object({ ...ofQuoteLine, quantity: fromText(z.number().min(0, "Не меньше нуля").max(MOVED_MAX)) }),
    )
    .min(1)
    .max(MAX_LINES)
    .refine(
      (lines) => lines.some(({ quantity }) => quantity > 0),
      "Укажите количество хотя бы у одной позиции",
    ),
  neededBy,
});

/** A delivery date that the supplier has confirmed. */
export const partDeliveryDateSchema = z.object({
  date: day,
  /** The confirmed date that was on the screen. */
  previousDate: day.nullable(),
  reason: z.string().trim().min(1).max(240),
});
export type PartDeliveryDateInput = z.input<typeof partDeliveryDateSchema>;

const warehouseId = z.uuid("Выберите склад");
const cameLine = { ...ofQuoteLine, quantity: lineQuantity };
const receivedLines = unique(
  z.object({ ...cameLine, lotCode: stockLotCodeSchema.optional() }),
  MAX_LINES,
  lineKey,
  "Строка приёмки повторяется",
);

export const partReceiveSchema = z.object({
  warehouseId,
  /** Also reserved for the request that the parts were bought for. */
  toRequest: z.boolean().default(false),
  lines: receivedLines.optional(),
});
export type PartReceiveInput = z.input<typeof partReceiveSchema>;

export const partReceiptDiscrepanciesSchema = partReceiveSchema.extend({
  lines: receivedLines,
  /** Every retry of one receipt has the same. */
  receiptKey: z.string().regex(/^[A-Za-z\d-]{8,80}$/),
  discrepancies: unique(
    z.object({
      ...ofQuoteLine,
      kind: z.enum(RECEIPT_DISCREPANCY_KINDS),
      quantity: fromText(movedQuantity),
      reason: z.string().trim().min(3).max(500),
      /** The place of its photo among the form's files. */
      photoIndex: z.int().min(0).max(9).optional(),
    }),
    RECEIPT_DISCREPANCY_LIMIT.ROWS,
    lineKey,
    "Расхождение по позиции уже есть",
  ).min(1),
});
export type PartReceiptInput = z.input<typeof partReceiptDiscrepanciesSchema>;

/** The text part of a form that also has the photos. */
export const partReceiptDiscrepanciesForm = z.object({
  receipt: z
    .string()
    .max(100_000)
    .transform((text, context) => {
      try {
        return JSON.parse(text) as unknown;
      } catch {
        context.addIssue({ code: "custom", message: "Неверные данные приёмки" });
        return z.NEVER;
      }
    })
    .pipe(partReceiptDiscrepanciesSchema),
});

export const partReturnSchema = z.object({
  warehouseId,
  reason: writtenReason,
  lines: z
    .array(z.object({ ...cameLine, lotId: uuid.optional() }))
    .min(1, "Укажите, что возвращаете")
    .max(MAX_LINES),
});
export type PartReturnInput = z.input<typeof partReturnSchema>;

/** Parts go into the service request, past the stock. */
export const partSiteReceiveSchema = z.object({
  lines: z.array(z.object(cameLine)).max(MAX_LINES).optional(),
});

export const openSupplierResolutionSchema = z.object({
  requested: z.enum(SUPPLIER_RESOLUTION_CHOICES),
  note: optionalText(500),
});
export type SupplierResolutionInput = z.input<typeof openSupplierResolutionSchema>;

/** The supplier's answer, which the buyer records for a supplier outside the platform. */
export const decideSupplierResolutionSchema = z
  .object({
    outcome: z.enum(SUPPLIER_RESOLUTION_OUTCOMES),
    promiseOn: day.nullable().default(null),
    response: optionalText(500),
  })
  .superRefine(({ outcome, promiseOn, response }, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    if (outcome !== "DECLINED" && !promiseOn) refuse("promiseOn", "Укажите срок");
    if (outcome === "DECLINED" && !response) refuse("response", "Укажите причину отказа");
  });
export type SupplierDecisionInput = z.input<typeof decideSupplierResolutionSchema>;

export const supplierPromiseActionSchema = z.discriminatedUnion("action", [
  z.object({ action: z.literal("REMIND") }),
  z.object({ action: z.literal("REPORT"), note: z.string().trim().min(3).max(500) }),
  z.object({ action: z.literal("CONFIRM") }),
]);
export type SupplierPromiseAction = z.input<typeof supplierPromiseActionSchema>;

/** A contractor puts the offers to the customer. */
export const partQuoteToCustomerSchema = z.object({ recommendedOfferId: optionalId });
export const customerPartApproveSchema = partQuoteChooseSchema;
export const customerPartRejectSchema = z.object({ reason: writtenReason });

/** Names the receipt that an engineer confirms. */
export const engineerPartReceiptSchema = z.object({ receivedAt: checkedInstant });

export const partQuotesQuerySchema = z.object({ status: z.enum(["OPEN", "ALL"]).default("OPEN") });
export const partsDemandQuerySchema = z.object({ days: fromText(z.int().min(7).max(365)).default(90) });
export const partsTurnoverQuerySchema = z.object({
  month: z
    .string()
    .regex(/^\d{4}-(0[1-9]|1[0-2])$/, "Месяц в формате ГГГГ-ММ")
    .optional(),
});
