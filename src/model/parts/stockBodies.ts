/*
 * Zod schemas for the catalog, warehouses, receipts, transfers, counts, refills and stock queries.
 * Each one trims and converts single fields first, with defaults for much of what is left out, and
 * then applies rules that span a list or several fields. Quantities that may be zero, such as a
 * count's result or a refill line that is not sent, use their own number rule, because
 * lineQuantity accepts only positive ones. The limits MOVED_MAX and STOCK_1C_MAX_DAYS are shared
 * with other modules.
 */
import { z } from "zod";
import { fromText, optionalText } from "../server/bodyFields";
import { day, instantWithOffset, uuid } from "../server/fields";
import { isRealDay } from "../time/days";
import { STOCK_1C_MAX_DAYS } from "./stockCodes";
import { lineQuantity, MOVED_MAX, stockLotCodeSchema, writtenReason } from "./stockFields";
import { WAREHOUSE_KINDS } from "./stockRecords";

// What the platform takes for its catalog, its warehouses and what moves between them.

const DAY_MS = 86_400_000;

/** The limit is one of the list as sent; what is said twice counts once afterwards. */
const articles = z
  .array(z.string().trim().min(1).max(100))
  .max(30)
  .default([])
  .transform((list) => [...new Set(list)]);

/**
 * A missing minQuantity or salePrice becomes null, which stays distinct from a given 0.
 */
export const catalogPartSchema = z.object({
  article: z.string().trim().min(1, "Укажите артикул").max(100),
  name: z.string().trim().min(1, "Укажите наименование").max(200),
  maker: optionalText(100),
  unit: z.string().trim().min(1).max(20).default("шт"),
  analogs: articles,
  fits: articles,
  minQuantity: fromText(z.number().min(0).max(MOVED_MAX)).nullable().default(null),
  salePrice: fromText(z.number("Цена — числом").min(0).max(100_000_000)).nullable().default(null),
  isActive: z.boolean().optional(),
});

export const warehouseSchema = z.object({
  name: z.string().trim().min(1, "Укажите название склада").max(100),
  kind: z.enum(WAREHOUSE_KINDS).default("CENTRAL"),
  /** The engineer whose van it is. */
  userId: uuid.nullable().default(null),
  isActive: z.boolean().optional(),
});

const note = optionalText(500);
/**
 * A text left out becomes null, while one of blanks alone is trimmed to an empty string.
 */
const newPartText = (max: number) => z.string().trim().max(max).nullable().default(null);

/**
 * A lot code is stored in its comparable form: "ab 1" comes out as "AB1", so spacing and case do
 * not make two lots of one.
 */
export const receiptSchema = z.object({
  warehouseId: uuid,
  document: optionalText(100),
  lines: z
    .array(
      z.object({
        partId: uuid.nullable().default(null),
        article: newPartText(100),
        name: newPartText(200),
        unit: newPartText(20),
        quantity: lineQuantity,
        unitCost: fromText(z.number().min(0).max(100_000_000)).nullable().default(null),
        lotCode: stockLotCodeSchema.optional(),
      }),
    )
    .min(1, "Добавьте хотя бы одну позицию")
    .max(200),
});

/**
 * Lines are not checked for repeats, unlike those of a refill, so one part can be listed twice,
 * for instance from two lots. Equal warehouses are reported at toId.
 */
export const transferSchema = z
  .object({
    fromId: uuid,
    toId: uuid,
    note,
    lines: z
      .array(z.object({ partId: uuid, quantity: lineQuantity, lotId: uuid.optional() }))
      .min(1)
      .max(200),
  })
  .refine(({ fromId, toId }) => fromId !== toId, { path: ["toId"], error: "Склады совпадают" });
export type TransferInput = z.input<typeof transferSchema>;

/** A count that sets what a warehouse really has. */
export const adjustSchema = z.object({
  warehouseId: uuid,
  partId: uuid,
  actualQuantity: fromText(z.number().min(0).max(MOVED_MAX)),
  lotId: uuid.optional(),
  note,
});

const PART_IDS_MAX = 50;

/**
 * The ids arrive as one comma-separated text. Its length is capped before the split at 50 * 37 - 1
 * = 1849 characters, which is 36 for each id plus the commas between them; the pipe then checks
 * every piece and the count.
 */
export const stockQuerySchema = z.object({
  partIds: z
    .string()
    .max(PART_IDS_MAX * 37 - 1)
    .transform((text) => text.split(","))
    .pipe(z.array(uuid).min(1).max(PART_IDS_MAX))
    .optional(),
  warehouseId: uuid.optional(),
  search: z.string().trim().max(100).optional(),
  /** Only what is below its minimum. */
  low: z
    .enum(["1", "true"])
    .optional()
    .transform((given) => given !== undefined),
});

export const stockMovesQuerySchema = z.object({
  warehouseId: uuid.optional(),
  partId: uuid.optional(),
  page: fromText(z.int().min(1)).default(1),
});

export const stockSummaryQuerySchema = z.object({ dateFrom: instantWithOffset, dateTo: instantWithOffset });

/**
 * The pattern is tested first, so isRealDay sees only text of the right shape. With abort, a bad
 * date stops the parse before the period check, which would otherwise calculate with it.
 */
const realDay = (message: string) =>
  z
    .string()
    .refine((text) => /^\d{4}-\d{2}-\d{2}$/.test(text) && isRealDay(text), { error: message, abort: true })
    .optional();

export const stock1cQuerySchema = z
  .object({
    dateFrom: realDay("Дата начала — ГГГГ-ММ-ДД"),
    dateTo: realDay("Дата окончания — ГГГГ-ММ-ДД"),
  })
  .superRefine(({ dateFrom, dateTo }, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    // No dates at all is a valid query, and one date alone is not; the message goes to the missing
    // one.
    if (dateFrom === undefined && dateTo === undefined) return;
    if (dateFrom === undefined || dateTo === undefined) {
      refuse(dateFrom === undefined ? "dateFrom" : "dateTo", "Укажите обе даты периода или ни одной");
      return;
    }
    // Date.parse reads a bare date as midnight UTC, so clock changes cannot make a fraction of a
    // day. The 1 counts both ends: the same date twice gives 1 day, and 2023-01-01 to 2024-01-01
    // gives 365 + 1 = 366.
    const days = (Date.parse(dateTo) - Date.parse(dateFrom)) / DAY_MS + 1;
    // An end one day before the start gives 0 days.
    if (days < 1) refuse("dateFrom", "Начало периода позже его окончания");
    else if (days > STOCK_1C_MAX_DAYS) refuse("dateTo", "Период — не больше года");
  });

/** A part that a maker sends as compensation is taken into stock. */
export const claimPartReceiptSchema = z.object({
  warehouseId: z.uuid("Выберите склад"),
  partId: uuid.nullable().default(null),
  article: optionalText(100),
  name: optionalText(200),
  unit: optionalText(20),
  quantity: lineQuantity,
  receivedOn: day.optional(),
  reference: z.string().trim().max(200).optional(),
  /** The received total that the screen showed. */
  expectedReceived: z.number().min(0).multipleOf(0.01).optional(),
  eventKey: uuid.optional(),
});
export type ClaimPartReceiptInput = z.input<typeof claimPartReceiptSchema>;

const refillPart = { partId: uuid };
/**
 * A set drops repeats, so it is smaller than the list as soon as one key occurs twice.
 */
const isUnique = (keys: readonly string[]) => new Set(keys).size === keys.length;

/**
 * A part may occur once only, whatever the quantities, so a larger need goes into one line instead
 * of two.
 */
export const refillSchema = z.object({
  /** The van. */
  warehouseId: uuid,
  note,
  lines: z
    .array(z.object({ ...refillPart, quantity: lineQuantity }))
    .min(1, "Укажите, что пополнить")
    .max(50)
    .refine((lines) => isUnique(lines.map(({ partId }) => partId)), "Позиция повторяется"),
});
export type RefillInput = z.input<typeof refillSchema>;

/**
 * Zero is allowed line by line, but at least one quantity must be above it, or there would be
 * nothing to move.
 */
export const refillFulfilSchema = z.object({
  fromId: z.uuid("Выберите склад"),
  /** A part of which nothing is sent stays in the list with 0. */
  lines: z
    .array(z.object({ ...refillPart, quantity: fromText(z.number().min(0).max(MOVED_MAX)) }))
    .min(1)
    .max(50)
    .refine(
      (lines) => lines.some(({ quantity }) => quantity > 0),
      "Нечего перемещать: все количества — ноль",
    ),
});

export const refillRejectSchema = z.object({ comment: writtenReason });

/**
 * Without a status only the pending refills are asked for; ALL has to be sent explicitly.
 */
export const refillsQuerySchema = z.object({ status: z.enum(["PENDING", "ALL"]).default("PENDING") });
