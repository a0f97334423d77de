import { z } from "zod";
import { day, dayForm, uuid } from "../server/fields";
import { PART_COLLECTORS, PART_DELIVERIES } from "./quoteCodes";

/** The parts order or price request that a request's work waits for. */
export const partsWaitDtoSchema = z.strictObject({
  stage: z.enum(["QUOTING", "ORDERED", "SHIPPED"]),
  quoteId: uuid,
  quoteNumber: z.string(),
  deliveryKind: z.enum(PART_DELIVERIES),
  receiverId: uuid.nullable(),
  /** The way it was shipped and the tracking number, in words. */
  shipped: z.string().nullable(),
  pickupBy: z.enum(PART_COLLECTORS).nullable(),
  pickupAddress: z.string().nullable(),
  /** None when the order is paid through the platform. */
  paid: z.boolean().nullable(),
  supplier: z.string().nullable(),
  expectedBy: dayForm.nullable(),
  overdue: z.boolean(),
  /** The delivery comes after the planned repair. */
  repairRisk: z.strictObject({ plannedOn: day, parts: z.array(z.string()) }).optional(),
});
export type PartsWait = z.infer<typeof partsWaitDtoSchema>;
