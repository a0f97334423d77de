import { z } from "zod";
import { day, instant, uuid } from "../server/fields";
import { QUARANTINE_ACTIONS, QUARANTINE_STEPS } from "./quarantine";
import { supplierReturnShipmentSchema } from "./supplierReturns";

const decision = { action: z.enum(QUARANTINE_ACTIONS), reason: z.string(), at: instant };

/** A quantity of one part that came in under one code. */
export const stockLotDtoSchema = z.strictObject({
  id: uuid,
  code: z.string(),
  part: z.strictObject({ article: z.string(), name: z.string(), unit: z.string() }),
  /** Nothing is issued from the lot since then. */
  blockedAt: instant.nullable(),
  blockReason: z.string().nullable(),
  balances: z.array(z.strictObject({ warehouseId: uuid, warehouseName: z.string(), quantity: z.number() })),
  installations: z.array(
    z.strictObject({
      requestId: uuid,
      requestNumber: z.string(),
      equipmentLabel: z.string(),
      quantity: z.number(),
    }),
  ),
  /** The last decision; null in quarantine before the first one, absent outside quarantine. */
  quarantine: z.strictObject(decision).nullish(),
  quarantineTask: z
    .strictObject({
      step: z.enum(QUARANTINE_STEPS),
      dueOn: day.nullable(),
      overdue: z.boolean(),
      ownerId: uuid.nullable(),
      /** Its inspection put the parts into quarantine. */
      requestId: uuid.nullable(),
    })
    .optional(),
  quarantineProgress: z
    .strictObject({
      /** Still in quarantine, those in repair among them. */
      remaining: z.number(),
      inRepair: z.number(),
      events: z.array(
        z.strictObject({ ...decision, quantity: z.number(), operationId: z.string().optional() }),
      ),
    })
    .optional(),
  supplierReturns: z.array(supplierReturnShipmentSchema).optional(),
});
export type StockLot = z.infer<typeof stockLotDtoSchema>;

export const quarantineQueueSchema = z.strictObject({
  lots: z.array(stockLotDtoSchema),
  /** Who may be made responsible for a quarantine task. */
  owners: z.array(z.strictObject({ id: uuid, fullName: z.string() })),
});
export type QuarantineQueue = z.infer<typeof quarantineQueueSchema>;
