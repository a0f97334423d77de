import { z } from "zod";
import { checkedInstant, day, unique, uuid } from "../server/fields";
import { EXPEDITE_STATUSES } from "./quoteCodes";

// A buyer asks for some of the offered parts earlier, and the supplier answers on what terms.

const line = z.strictObject({
  quoteLineId: uuid,
  quantity: z.number().positive().max(1_000_000).multipleOf(0.001),
});
export type ExpediteLine = z.infer<typeof line>;

const terms = {
  on: day,
  lines: unique(line, 100, ({ quoteLineId }) => quoteLineId, "Позиция повторяется").min(1),
};
const proposal = {
  ...terms,
  /** On top of the delivery, in roubles. */
  surcharge: z.number().min(0).max(1_000_000).multipleOf(0.01),
  note: z.string().trim().max(500).optional(),
};

export const partExpediteSchema = z.strictObject({
  /** Anew with every change; every answer sends it back. */
  revision: uuid,
  requested: z.strictObject(terms),
  proposal: z.strictObject(proposal).optional(),
  note: z.string().optional(),
  status: z.enum(EXPEDITE_STATUSES),
});
export type OfferExpedite = z.infer<typeof partExpediteSchema>;

const ofState = { revision: uuid };

export const buyerExpediteSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("REQUEST"), offerUpdatedAt: checkedInstant, ...terms }),
  z.strictObject({ action: z.enum(["ACCEPT", "DECLINE"]), ...ofState }),
]);
export type BuyerExpedite = z.input<typeof buyerExpediteSchema>;

export const sellerExpediteSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("PROPOSE"), ...ofState, ...proposal }),
  z.strictObject({
    action: z.literal("UNAVAILABLE"),
    ...ofState,
    note: z.string().trim().min(3).max(500),
  }),
]);
export type SellerExpedite = z.input<typeof sellerExpediteSchema>;
