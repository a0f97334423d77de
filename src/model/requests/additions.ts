import { z } from "zod";
import { checkedInstant, instant, money, uuid, vatRate } from "../server/fields";
import { ADDITION_STATUSES } from "./additionStatuses";

/** The terms under which a request's additions are priced and approved. */
export const additionTermsDtoSchema = z.strictObject({
  laborRate: money.nullable(),
  vatRate: vatRate.nullable(),
  /** The customer works on the platform, so it can be asked in the app. */
  customerInKalvor: z.boolean(),
  /** The most that the customer's representative may sign for on site; none sets no limit. */
  signLimit: z.number().nullable(),
  customerName: z.string(),
});
export type AdditionTerms = z.infer<typeof additionTermsDtoSchema>;

// A price that is none is not set yet.
const additionLineSchema = z.discriminatedUnion("kind", [
  z.strictObject({
    kind: z.literal("WORK"),
    name: z.string(),
    hours: z.number(),
    rate: z.number().nullable(),
    total: z.number().nullable(),
    suggestedPrice: z.number().nullish(),
  }),
  z.strictObject({
    kind: z.literal("PART"),
    name: z.string(),
    article: z.string().nullish(),
    quantity: z.number(),
    unit: z.string(),
    price: z.number().nullable(),
    partId: uuid.nullish(),
    total: z.number().nullable(),
    suggestedPrice: z.number().nullish(),
  }),
]);
export type AdditionLine = z.infer<typeof additionLineSchema>;

/** Works and parts beyond the request, found on site. */
export const additionDtoSchema = z.strictObject({
  id: uuid,
  requestId: uuid,
  seq: z.int().positive(),
  reason: z.string(),
  lines: z.array(additionLineSchema),
  vatRate: vatRate.nullable(),
  /** Without VAT. */
  net: money.nullable(),
  vat: money.nullable(),
  total: money.nullable(),
  priced: z.boolean(),
  /** The engineer asked the dispatcher to price it and send it to the customer. */
  sendRequested: z.boolean(),
  /** Even after approval, the dispatcher has to permit the installation. */
  requiresInstallationApproval: z.boolean().optional(),
  installationApprovedAt: checkedInstant.nullish(),
  status: z.enum(ADDITION_STATUSES),
  approvedVia: z.enum(["SIGNATURE", "APP"]).nullable(),
  signerName: z.string().nullable(),
  signerPosition: z.string().nullable(),
  signedAt: instant.nullable(),
  sentAt: instant.nullable(),
  /** Who decided in the app. */
  decidedBy: z.string().nullable(),
  decidedAt: instant.nullable(),
  rejectReason: z.string().nullable(),
  createdBy: z.string(),
  createdAt: instant,
  /** The request that the addition was moved to. */
  movedTo: z.strictObject({ id: uuid, number: z.string() }).nullable(),
});
export type Addition = z.infer<typeof additionDtoSchema>;
