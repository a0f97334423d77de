import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { instant, uuid } from "../server/fields";
import { STOCK_CUSTODY_ACTIONS, STOCK_DISCREPANCIES } from "./stockCodes";
import { lineQuantity, movedQuantity, stockReason } from "./stockFields";

// Stock that is planned for a request, handed to its engineer, built in or brought back.

const lineKey = (...ids: (string | null | undefined)[]) => ids.map((id) => id ?? "").join("/");

/** Replaces the request's planned parts that were not issued yet. */
export const plannedPartsSchema = z.object({
  parts: z
    .array(
      z.object({
        partId: z.uuid("Выберите позицию"),
        /** None: it does not come from own stock. */
        warehouseId: uuid.nullable().default(null),
        lotId: uuid.optional(),
        quantity: lineQuantity,
      }),
    )
    .max(50)
    .refine(
      (parts) =>
        new Set(parts.map((part) => lineKey(part.partId, part.warehouseId, part.lotId))).size ===
        parts.length,
      "Позиция на складе повторяется",
    ),
});
export type PlannedPartsInput = z.input<typeof plannedPartsSchema>;

export const stockForecastQuerySchema = z.object({ days: fromText(z.int().min(7).max(90)).default(30) });

/** Stock for one planned line that waits for it. */
export const reserveForecastStockSchema = z.object({
  lineId: uuid,
  partId: uuid,
  warehouseId: uuid,
  lotId: uuid.nullable(),
  quantity: movedQuantity,
  /** The line's quantity as the user saw it. */
  expectedQuantity: movedQuantity,
});
export type ReserveForecastStockInput = z.input<typeof reserveForecastStockSchema>;

export const stockCustodyQuerySchema = z.strictObject({ visitId: uuid.optional() });

const custodyAction = z.enum(STOCK_CUSTODY_ACTIONS);
const custodyQuantity = z.union([movedQuantity, z.literal(0)]);
const inspection = z.object({ damaged: movedQuantity, reason: stockReason, photoId: uuid });
const discrepancy = z.strictObject({ kind: z.enum(STOCK_DISCREPANCIES), note: stockReason });

export const stockCustodyInputSchema = z
  .object({
    partId: uuid,
    warehouseId: uuid,
    lotId: uuid.nullable(),
    action: custodyAction,
    /** None: all that the action can move. */
    quantity: custodyQuantity.optional(),
    visitId: uuid.optional(),
    inspection: inspection.optional(),
    discrepancy: discrepancy.optional(),
    /** The discrepancy that a correction settles. */
    resolves: uuid.optional(),
  })
  .superRefine((body, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    const { action, quantity, visitId, resolves } = body;
    const corrects = action === "CORRECT_ISSUE";
    if (body.inspection && action !== "ACCEPT_RETURN")
      refuse("inspection", "Осмотр указывают при приёмке возврата");
    if (body.discrepancy && (!visitId || action !== "RECEIVE" || quantity === undefined))
      refuse("discrepancy", "Укажите выезд и фактически полученное количество");
    if (quantity === 0 && !body.discrepancy) refuse("quantity", "Укажите количество больше нуля");
    if (corrects ? !visitId || !resolves || quantity !== undefined : resolves)
      refuse("resolves", "Укажите расхождение по этому выезду");
  });
export type StockCustodyInput = z.input<typeof stockCustodyInputSchema>;

const custodyEvent = z.object({
  action: custodyAction,
  quantity: custodyQuantity,
  at: instant,
  by: z.string(),
  visitId: uuid.optional(),
  discrepancy: discrepancy
    .extend({
      id: uuid,
      /** Not confirmed yet. */
      pending: movedQuantity,
    })
    .optional(),
  resolves: uuid.optional(),
  /** With the lot in which the damaged parts went to quarantine. */
  inspection: inspection.extend({ lotId: uuid, lotCode: z.string() }).optional(),
});

const custodyPart = {
  partId: uuid,
  warehouseId: uuid,
  lotId: uuid.nullable(),
  name: z.string(),
  unit: z.string(),
  events: z.array(custodyEvent),
};

/** What the platform keeps of a request's parts. */
export const stockCustodySchema = z.array(z.object(custodyPart));

const figure = z.number().nonnegative();

const stockCustodyRowSchema = z.object({
  ...custodyPart,
  warehouse: z.string(),
  lot: z.string().nullable(),
  reserved: figure,
  issued: figure,
  received: figure,
  requestedReturn: figure,
  returned: figure,
  /** The one that is open. */
  discrepancy: z
    .object({ id: uuid, kind: z.enum(STOCK_DISCREPANCIES), pending: figure, note: z.string() })
    .nullish(),
  /** The most that each action can move now. */
  actionLimits: z.partialRecord(custodyAction, figure).optional(),
  canIssue: z.boolean(),
  canReceive: z.boolean(),
  canReturn: z.boolean(),
  canAcceptReturn: z.boolean(),
});
export type StockCustodyRow = z.infer<typeof stockCustodyRowSchema>;

/** Where a request's parts are, and what the signed-in user may do with them. */
export const stockCustodyDtoSchema = z.object({
  version: z.string(),
  rows: z.array(stockCustodyRowSchema),
});
export type StockCustody = z.infer<typeof stockCustodyDtoSchema>;

const reconciledPart = {
  partId: uuid,
  warehouseId: uuid,
  lotId: uuid.nullable(),
  name: z.string(),
  article: z.string().nullable(),
  unit: z.string(),
};
const reconciledLine = z.object({ ...reconciledPart, quantity: z.number().positive() });

/** What was reserved for a request against what its act used. */
export const stockReconciliationSchema = z.object({
  reserved: z.array(reconciledLine),
  held: z.array(reconciledLine),
  rows: z.array(
    z.object({
      ...reconciledPart,
      reserved: z.number(),
      used: z.number(),
      /** What goes back to free stock. */
      release: z.number(),
    }),
  ),
  confirmedAt: instant.nullable(),
  released: z.boolean().default(false),
});

export const stockReconciliationDtoSchema = z.object({
  review: stockReconciliationSchema.nullish(),
  version: z.string(),
  canConfirm: z.boolean(),
});
export type StockReconciliationRecord = z.infer<typeof stockReconciliationDtoSchema>;
