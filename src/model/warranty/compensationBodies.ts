import { z } from "zod";
import { checkedInstant, day, uuid } from "../server/fields";
import { COMPENSATION_SHIPMENT_STATUSES } from "./claimCodes";
import { hundredths } from "./claimFields";

// What an accepted claim grants is sent by the recipient, booked by the filer, and compared by both.

/** Each move of the day on which the rest is due. */
export const claimPromiseHistorySchema = z.array(
  z.object({
    from: day.nullable(),
    to: day.nullable(),
    reason: z.string().nullable(),
    author: z.string(),
    at: checkedInstant,
  }),
);

const sent = {
  quantity: hundredths(100_000_000),
  /** The number of the payment or of the dispatch. */
  reference: z.string().trim().min(2).max(200),
};

export const compensationShipmentsSchema = z.array(
  z.object({
    id: uuid,
    ...sent,
    sentAt: checkedInstant,
    status: z.enum(COMPENSATION_SHIPMENT_STATUSES),
    responseAt: checkedInstant.optional(),
    /** The filer's booking of the same thing. */
    receiptId: uuid.optional(),
    note: z.string().optional(),
  }),
);

/** For money and labour; a part is taken into stock. */
export const claimFulfilmentSchema = z.discriminatedUnion("action", [
  z.object({
    action: z.literal("SET_DUE"),
    dueOn: day.nullable(),
    /** The day that the user saw. */
    expectedDueOn: day.nullish(),
    reason: z.string().trim().max(500).optional(),
  }),
  z.object({ action: z.literal("ESCALATE") }),
  z.object({
    action: z.literal("RECEIVE"),
    quantity: hundredths(99_999_999),
    /** The total that the user saw. */
    expectedReceived: z.number().min(0).multipleOf(0.01),
    receivedOn: day,
    reference: z.string().trim().max(200).optional(),
    eventKey: uuid.optional(),
  }),
]);
export type ClaimFulfilmentInput = z.input<typeof claimFulfilmentSchema>;

export const compensationShipmentInputSchema = z.strictObject(sent);

export const compensationReplyInputSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("CONFIRM"), shipmentId: uuid, receiptId: uuid }),
  z.strictObject({
    action: z.literal("DISPUTE"),
    shipmentId: uuid,
    note: z.string().trim().min(3).max(700),
  }),
]);
export type CompensationReplyInput = z.input<typeof compensationReplyInputSchema>;
