import { z } from "zod";
import { day, instant, uuid } from "../server/fields";
import { SUPPLIER_SETTLEMENTS } from "./supplierSettlements";

const documentFields = { documentName: z.string().nullish(), documentType: z.string().nullish() };

/** The supplier accepted less than was sent. */
const supplierReturnDisputeDtoSchema = z.strictObject({
  quantity: z.number(),
  reason: z.string(),
  dueOn: day,
  /** Absent while it is open. */
  resolvedAt: instant.optional(),
  resolution: z.string().optional(),
  /** The supplier's answer. */
  ...documentFields,
});
export type SupplierReturnDispute = z.infer<typeof supplierReturnDisputeDtoSchema>;

/** A manager's instruction on an escalated settlement. */
const supplierFollowUpTaskSchema = z.strictObject({
  assigneeId: uuid,
  /** Absent when the user is no longer available. */
  assigneeName: z.string().optional(),
  dueOn: day,
  decision: z.string(),
  assignedAt: instant,
  overdue: z.boolean(),
  completedAt: instant.optional(),
  result: z.string().optional(),
  approvedAt: instant.optional(),
  reworkComment: z.string().optional(),
});
export type SupplierFollowUpTask = z.infer<typeof supplierFollowUpTaskSchema>;

const settlementInstallmentSchema = z.strictObject({
  id: uuid,
  completedOn: day,
  amount: z.number(),
  note: z.string(),
  ...documentFields,
});
export type SupplierSettlementInstallment = z.infer<typeof settlementInstallmentSchema>;

/** How the supplier makes good. Amounts are a sum for a refund, else a quantity. */
const supplierReturnSettlementSchema = z.strictObject({
  outcome: z.enum(SUPPLIER_SETTLEMENTS),
  dueOn: day.nullable(),
  completedOn: day.nullable(),
  note: z.string().nullable(),
  overdue: z.boolean().optional(),
  ownerName: z.string().nullish(),
  promised: z.number().optional(),
  received: z.number().optional(),
  remaining: z.number().optional(),
  installments: z.array(settlementInstallmentSchema).optional(),
  /** Confirms that the supplier made good. */
  ...documentFields,
  /** Each move of the promised day. */
  changes: z.array(z.strictObject({ from: day, to: day, reason: z.string(), at: instant })).optional(),
  escalation: z.strictObject({ at: instant, by: uuid, missedDueOn: day, reason: z.string() }).optional(),
  canEscalate: z.boolean().optional(),
  followUp: supplierFollowUpTaskSchema.optional(),
});
export type SupplierReturnSettlement = z.infer<typeof supplierReturnSettlementSchema>;

/** A quantity of a lot that went back to its supplier. */
export const supplierReturnShipmentSchema = z.strictObject({
  /** Unique within the lot. */
  operationId: z.string(),
  shipmentNumber: z.string().nullable(),
  sentAt: instant,
  sent: z.number(),
  /** What the supplier has confirmed. */
  accepted: z.number(),
  /** The waybill. */
  ...documentFields,
  /** Every change sends it back. */
  version: instant.optional(),
  dispute: supplierReturnDisputeDtoSchema.optional(),
  settlement: supplierReturnSettlementSchema.optional(),
});
export type SupplierReturnShipment = z.infer<typeof supplierReturnShipmentSchema>;
