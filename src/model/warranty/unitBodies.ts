import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { checkedInstant, day, uuid } from "../server/fields";
import { RETURN_ISSUES, SHIPMENT_DISPOSITIONS } from "./claimCodes";
import { letterDay, marking, named, unitText } from "./claimFields";

// The failed unit travels to the recipient, is examined there, and may come back. Every step after its receipt names
// the version of the shipment that the user saw.

const version = checkedInstant;
const carrier = z.string().trim().min(2).max(160);
const said = { text: unitText, at: checkedInstant };
const issue = { kind: z.enum(RETURN_ISSUES), text: unitText };

/** A unit that is sent back. */
const returned = z.object({
  carrier,
  trackNumber: carrier,
  shippedAt: checkedInstant,
  receiveBy: day.optional(),
  receivedAt: checkedInstant.optional(),
  issue: z
    .object({
      ...issue,
      at: checkedInstant,
      /** Its document is the photo. */
      eventId: uuid,
      mime: z.enum(["image/jpeg", "image/png"]).optional(),
      answer: z.object(said).optional(),
    })
    .optional(),
});

export const claimShipmentInspectionSchema = z.object({
  /** Found on the unit. */
  serial: z.string().nullable(),
  condition: z.string(),
  /** It isn't the serial number of the unit that was sent. */
  mismatch: z.boolean(),
  response: z.object({ text: z.string(), at: checkedInstant, eventId: uuid }).optional(),
  resolution: z.object({ accepted: z.boolean(), text: z.string(), at: checkedInstant }).optional(),
  expertise: z
    .object({
      assigneeId: uuid,
      assigneeName: z.string(),
      dueOn: day,
      conclusion: z.string().optional(),
      publishedAt: checkedInstant.optional(),
      assignmentHistory: z
        .array(z.object({ assigneeName: z.string(), dueOn: day, at: checkedInstant }))
        .optional(),
    })
    .optional(),
  disposition: z
    .object({
      decision: z.enum(SHIPMENT_DISPOSITIONS),
      ...said,
      sendBy: day.optional(),
      remindedStage: z.enum(["SHIP", "RECEIVE"]).optional(),
      returned: returned.optional(),
    })
    .optional(),
});

/** What the examination found, once it is published. */
export function publishedShipmentExpertise(inspection: unknown) {
  const { conclusion, publishedAt } =
    claimShipmentInspectionSchema.safeParse(inspection).data?.expertise ?? {};
  return conclusion && publishedAt ? { conclusion, publishedAt } : undefined;
}

export const claimShipmentSchema = z
  .object({
    shippedAt: letterDay,
    carrier: named(100, "Укажите перевозчика"),
    waybill: marking(100),
    trackNumber: marking(100),
    /** The place among the replaced units of the request, and the version of their record. */
    unitIndex: fromText(z.int().min(0).max(29)).optional(),
    unitVersion: checkedInstant.optional(),
  })
  .refine(
    ({ unitIndex, unitVersion }) => (unitIndex === undefined) === (unitVersion === undefined),
    "Обновите карточку заменённого узла",
  );

/** A maker outside the platform got the unit. */
export const claimReceivedSchema = z.object({ note: marking(1000) });

export const claimFactoryReceiptSchema = z.strictObject({
  note: marking(1000),
  shipmentVersion: version.optional(),
  serial: marking(100),
  condition: marking(500),
});

const step = <A extends string>(action: A) => ({ action: z.literal(action), version });

/** The steps of who sent the unit. Without an action he explains why its serial number is another one. */
export const shipmentResponseSchema = z.union([
  z.strictObject({ version, text: unitText }),
  z.strictObject(step("CONFIRM_RETURN")),
  z.strictObject(step("REMIND_RETURN")),
  z.strictObject({ ...step("DISPUTE_RETURN"), ...issue }),
]);
export type ShipmentResponse = z.input<typeof shipmentResponseSchema>;

/** The steps of who got it. */
export const shipmentFactoryReviewSchema = z.discriminatedUnion("action", [
  z.strictObject({ ...step("RESOLVE"), accepted: z.boolean(), text: unitText }),
  z.strictObject({ ...step("ASSIGN"), assigneeId: uuid, dueOn: day }),
  z.strictObject({ ...step("PUBLISH"), text: unitText }),
  z.strictObject({
    ...step("DISPOSITION"),
    decision: z.enum(SHIPMENT_DISPOSITIONS),
    text: unitText,
    sendBy: day.optional(),
  }),
  z.strictObject({ ...step("RETURN_SHIP"), carrier, trackNumber: carrier, receiveBy: day.optional() }),
  z.strictObject(step("REMIND_RETURN")),
  z.strictObject({ ...step("RESOLVE_RETURN"), text: unitText }),
]);
export type ShipmentFactoryReview = z.input<typeof shipmentFactoryReviewSchema>;
