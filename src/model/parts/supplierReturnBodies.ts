/*
 * Validates the requests that move a supplier return along, and the shape of its stored dispute,
 * settlement and follow-up. Each input union picks its variant by action, and the variants are
 * strict, so a field that belongs to another action is refused. The stored schemas are plain
 * objects instead, which drop unknown keys without failing. Dispute, settlement and follow-up
 * actions must carry previousVersion, while the shipment body may leave it out.
 */
import { z } from "zod";
import { idSchema } from "../server/bodyFields";
import { checkedInstant, day, instant, uuid } from "../server/fields";
import { decimalText, stockQuantity, stockReason } from "./stockFields";
import { SUPPLIER_SETTLEMENTS } from "./supplierSettlements";

// A return to a supplier runs from the shipment over a dispute to a settlement and a manager's follow-up. Every change
// names the version of the shipment that the user saw.

const previousVersion = checkedInstant;
/**
 * The text is parsed first, then its result has to meet the rules of stockQuantity. The stored
 * schemas apply stockQuantity directly, without the text step.
 */
const amount = decimalText.pipe(stockQuantity);

/** What the supplier accepted. */
export const stockReturnShipmentSchema = z.strictObject({
  shipmentNumber: z.string().trim().min(1).max(100),
  accepted: decimalText,
  previousVersion: previousVersion.optional(),
});

/**
 * RESOLVE takes no quantity or day, so closing a dispute cannot change through this body what was
 * disputed.
 */
export const supplierReturnDisputeSchema = z.discriminatedUnion("action", [
  z.strictObject({
    action: z.literal("OPEN"),
    quantity: amount,
    reason: stockReason,
    dueOn: day,
    previousVersion,
  }),
  z.strictObject({ action: z.literal("RESOLVE"), reason: stockReason, previousVersion }),
]);

/** Without a kind the shipment's waybill is meant. */
export const supplierReturnDocumentQuerySchema = z
  .object({ kind: z.enum(["dispute", "settlement"]).optional(), installmentId: idSchema.optional() })
  .refine(({ kind, installmentId }) => installmentId === undefined || kind === "settlement", {
    path: ["installmentId"],
    message: "Укажите вид документа",
  });

/**
 * PLAN may leave out the day and the promised amount whatever the outcome is, whereas RESCHEDULE
 * needs both a day and a reason. INSTALLMENT differs from COMPLETE in that it must name an amount.
 */
export const supplierSettlementInputSchema = z.discriminatedUnion("action", [
  z.strictObject({
    action: z.literal("PLAN"),
    outcome: z.enum(SUPPLIER_SETTLEMENTS),
    dueOn: day.optional(),
    promised: amount.optional(),
    previousVersion,
  }),
  z.strictObject({ action: z.literal("ESCALATE"), reason: stockReason, previousVersion }),
  z.strictObject({ action: z.literal("RESCHEDULE"), dueOn: day, reason: stockReason, previousVersion }),
  z.strictObject({ action: z.literal("COMPLETE"), completedOn: day, note: stockReason, previousVersion }),
  z.strictObject({
    action: z.literal("INSTALLMENT"),
    completedOn: day,
    note: stockReason,
    amount,
    previousVersion,
  }),
]);

/**
 * REWORK has to set a new day along with its comment; APPROVE carries nothing but the version.
 */
export const supplierFollowUpInputSchema = z.discriminatedUnion("action", [
  z.strictObject({
    action: z.literal("ASSIGN"),
    assigneeId: idSchema,
    dueOn: day,
    decision: stockReason,
    previousVersion,
  }),
  z.strictObject({ action: z.literal("DONE"), result: stockReason, previousVersion }),
  z.strictObject({ action: z.literal("APPROVE"), previousVersion }),
  z.strictObject({ action: z.literal("REWORK"), dueOn: day, comment: stockReason, previousVersion }),
]);
/**
 * z.input gives the shape before parsing, which is what a sender has to build; z.infer would give
 * the parsed result.
 */
export type SupplierFollowUpInput = z.input<typeof supplierFollowUpInputSchema>;

/**
 * An open dispute has neither resolvedAt nor resolution. The schema does not tie the two together,
 * so a reader must not infer one from the other.
 */
export const storedSupplierReturnDisputeSchema = z.object({
  quantity: stockQuantity,
  reason: stockReason,
  dueOn: day,
  resolvedAt: instant.optional(),
  resolution: stockReason.optional(),
});

/** A manager's instruction on a settlement that was escalated to him. */
export const storedSupplierFollowUpSchema = z.object({
  assigneeId: uuid,
  dueOn: day,
  decision: stockReason,
  assignedAt: instant,
  completedAt: instant.optional(),
  result: stockReason.optional(),
  approvedAt: instant.optional(),
  reworkComment: stockReason.optional(),
});

/**
 * The day, completion and note must be present even when they are null, while the optional fields
 * may be missing but not null. Code that writes this record has to keep that difference, or
 * parsing fails.
 */
export const storedSupplierSettlementSchema = z.object({
  outcome: z.enum(SUPPLIER_SETTLEMENTS),
  dueOn: day.nullable(),
  completedOn: day.nullable(),
  note: z.string().nullable(),
  planId: uuid.optional(),
  /** A sum for a refund, else a quantity. */
  promised: stockQuantity.optional(),
  ownerId: uuid.optional(),
  escalation: z.object({ at: instant, by: uuid, missedDueOn: day, reason: z.string() }).optional(),
  followUp: storedSupplierFollowUpSchema.optional(),
  /** Each move of the promised day. */
  changes: z.array(z.object({ from: day, to: day, reason: z.string(), at: instant })).optional(),
});
