import { z } from "zod";
import { idSchema } from "../server/bodyFields";
import { day, instant } from "../server/fields";
import { QUARANTINE_ACTIONS, QUARANTINE_STEPS } from "./quarantine";
import { stockLotCodeSchema, stockQuantity, stockReason } from "./stockFields";

const on = z.literal("1").optional();

export const stockLotsQuerySchema = z.object({
  code: stockLotCodeSchema.optional(),
  partId: idSchema.optional(),
  supplierReturns: on,
  overdueSettlements: on,
  escalatedSettlements: on,
  supplierTasks: z.enum(["review", "rework"]).optional(),
});
export type StockLotsQuery = z.input<typeof stockLotsQuerySchema>;

/** Tells a decision sent again from a second one. */
const operationId = z.string().min(8).max(100).optional();

/** The last decision on a lot. */
export const quarantineDecisionSchema = z.object({
  action: z.enum(QUARANTINE_ACTIONS),
  reason: stockReason,
  at: instant,
});

/** One decision on a quantity. */
export const quarantineEventSchema = quarantineDecisionSchema.extend({
  quantity: stockQuantity,
  operationId,
});
export const quarantineEventsSchema = z.array(quarantineEventSchema);

export const quarantineStepSchema = z.enum(QUARANTINE_STEPS);

/** Stops or allows the issue of a lot, decides on its quarantine, or plans who does so and when. */
export const stockLotBlockSchema = z.discriminatedUnion("action", [
  z.object({ action: z.literal("BLOCK"), reason: stockReason }),
  z.object({ action: z.literal("UNBLOCK") }),
  z.object({
    action: z.enum(QUARANTINE_ACTIONS),
    reason: stockReason,
    quantity: stockQuantity.optional(),
    operationId,
  }),
  z.object({ action: z.literal("PLAN"), ownerId: idSchema, dueOn: day, step: quarantineStepSchema }),
]);
export type StockLotBlockInput = z.input<typeof stockLotBlockSchema>;
