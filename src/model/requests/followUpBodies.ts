/*
 * Defines the shapes of follow-up visits, both as clients send them and as they are kept. Small
 * building blocks such as text, revision, place and photoIds are shared, so a changed limit
 * reaches each schema that uses them. Limits, check kinds and the keys for finding duplicates come
 * from followUpRules, which takes only types back; a value import there would create a cycle while
 * these constants are being built. The objects are strict, so an unknown key is refused rather
 * than dropped.
 */
import { z } from "zod";
import { fromJson } from "../server/bodyFields";
import { checkedInstant, day, instant, unique, uuid } from "../server/fields";
import {
  carryCheckKey,
  FOLLOW_UP_CHECK_LIMIT,
  FOLLOW_UP_PART_LIMIT,
  FOLLOW_UP_PHOTO_LIMIT,
  followUpPartKey,
  VISIT_CHECK_KINDS,
} from "./followUpRules";

/**
 * Trimming comes before the length checks, so " да " counts as two characters and fails a minimum
 * of three.
 */
const text = (min: number, max: number) => z.string().trim().min(min).max(max);
const reason = text(3, 500);
/**
 * Changes and replies must carry it, while a report may leave it out.
 */
const revision = z.int().min(0);
/** In a checklist, or among the photos of its results. */
const place = z
  .int()
  .min(0)
  .max(FOLLOW_UP_CHECK_LIMIT - 1);

/**
 * The id is its own key here, so the same photo listed twice is refused.
 */
const photoIds = unique(uuid, FOLLOW_UP_PHOTO_LIMIT, (id) => id, "Фото повторяется");

const visitCheckSchema = z.strictObject({ label: text(3, 160), kind: z.enum(VISIT_CHECK_KINDS) });
export type VisitCheck = z.infer<typeof visitCheckSchema>;

const checklist = z.array(visitCheckSchema).max(FOLLOW_UP_CHECK_LIMIT).optional();

/** An item that an earlier visit left open. */
const carriedVisitCheckSchema = visitCheckSchema.extend({
  visitId: uuid,
  index: place,
  /** Why it was left open. */
  reason: z.string(),
  /** Of the earlier visit. */
  report: z.string(),
});
export type CarriedVisitCheck = z.infer<typeof carriedVisitCheckSchema>;

/**
 * Holds what sent and stored results share. A skipped item needs a note of at least three
 * characters just like a finished one.
 */
const checkResult = z.strictObject({
  status: z.enum(["DONE", "SKIPPED"]),
  /** The result, or why there is none. */
  note: text(3, 500),
  measurement: text(1, 100).optional(),
});
/** As it is sent: with the place of its photo among the report's photos. */
const visitCheckResultSchema = checkResult.extend({ photoIndex: place.optional() });
export type VisitCheckResult = z.infer<typeof visitCheckResultSchema>;
/**
 * A photoIndex has meaning only beside the photos of one report, so the stored form names the
 * photo by its id instead. Both forms are strict and refuse each other's field.
 */
const storedCheckResult = checkResult.extend({ photoId: uuid.optional() });

/** What an engineer is handed for a visit, as it is kept. */
export const followUpHandoverSchema = z.strictObject({
  note: text(0, 500).optional(),
  photoIds,
  previousReport: z.strictObject({ purpose: z.string(), report: z.string() }).optional(),
  /** The visit's own items, then those carried over. */
  checklist,
  checkResults: z.array(storedCheckResult).max(FOLLOW_UP_CHECK_LIMIT).optional(),
  checklistPhotos: photoIds.optional(),
  carriedChecks: z.array(carriedVisitCheckSchema).max(FOLLOW_UP_CHECK_LIMIT).optional(),
});

/**
 * The lot must be given, as null when there is none. Quantities go in steps of 0.01, so 1.15
 * passes and 0 doesn't.
 */
const plannedPart = z.strictObject({
  partId: uuid,
  warehouseId: uuid,
  lotId: uuid.nullable(),
  quantity: z.number().min(0.01).max(1_000_000).multipleOf(0.01),
});
export const followUpPlannedPartsSchema = z.array(
  plannedPart.extend({
    name: z.string(),
    unit: z.string(),
    warehouse: z.string(),
    lot: z.string().nullable(),
  }),
);
export type FollowUpPlannedPart = z.infer<typeof followUpPlannedPartsSchema>[number];

export const storedVisitReplySchema = z.strictObject({
  action: z.enum(["CONFIRMED", "BLOCKED"]),
  reason: z.string().optional(),
  at: instant,
});
export type VisitReply = z.infer<typeof storedVisitReplySchema>;

/** The windows that a visit had before. */
export const visitChangeHistorySchema = z.array(
  z.strictObject({
    action: z.enum(["MOVE", "CANCEL"]),
    reason,
    startsAt: instant,
    endsAt: instant,
    engineer: z.string().nullable(),
    at: instant,
    reply: storedVisitReplySchema.optional(),
    replyDueAt: instant.optional(),
  }),
);
export type VisitChange = z.infer<typeof visitChangeHistorySchema>[number];

/** Asks for an engineer's free windows. */
export const followUpVisitQuerySchema = z.strictObject({
  engineerId: uuid,
  from: day,
  minutes: z.coerce.number().pipe(z.int().min(30).max(480).multipleOf(30)),
  /** The visit that is being moved. */
  visitId: uuid.optional(),
});

/**
 * A plain set of fields, not a schema, so that it can be spread into both a new visit and the
 * PREPARE change. MOVE gets it too, by extending the visit schema.
 */
const preparation = {
  handover: z
    .strictObject({
      note: text(0, 500).optional(),
      photoIds,
      /** The visit's own items. */
      checklist,
      carryChecks: unique(
        z.strictObject({ visitId: uuid, index: place }),
        FOLLOW_UP_CHECK_LIMIT,
        carryCheckKey,
        "Пункт проверки повторяется",
      ).optional(),
    })
    .optional(),
  plannedParts: unique(
    plannedPart,
    FOLLOW_UP_PART_LIMIT,
    followUpPartKey,
    "Строка резерва повторяется",
  ).optional(),
};

/**
 * Only the handover, the planned parts and replyDueAt may be left out. MOVE extends this schema,
 * so a field made required here becomes required for moving a visit as well.
 */
export const followUpVisitSchema = z.strictObject({
  engineerId: uuid,
  startsAt: checkedInstant,
  endsAt: checkedInstant,
  purpose: text(3, 500),
  replyDueAt: checkedInstant.optional(),
  ...preparation,
});

/**
 * The action picks the one shape that the body must fit. MOVE sends the whole visit again, while
 * CANCEL takes no visit fields and fails if, say, a purpose is sent along.
 */
export const followUpVisitChangeSchema = z.discriminatedUnion("action", [
  followUpVisitSchema.extend({ action: z.literal("MOVE"), revision, reason }),
  z.strictObject({ action: z.literal("CANCEL"), revision, reason }),
  z.strictObject({ action: z.literal("PREPARE"), revision, ...preparation }),
]);

/**
 * A reason is demanded for BLOCKED and refused for CONFIRMED.
 */
export const visitReplySchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("CONFIRMED"), revision }),
  z.strictObject({ action: z.literal("BLOCKED"), revision, reason }),
]);

/**
 * Takes JSON values as well as form fields, which arrive as text. A revision of "12" becomes 12,
 * while "", "-1" and "1.5" fail the digits pattern. The results pass through fromJson before the
 * array is checked.
 */
export const followUpVisitReportSchema = z.strictObject({
  report: text(3, 1500),
  revision: z.union([revision, z.string().regex(/^\d+$/).transform(Number)]).optional(),
  results: z.preprocess(fromJson, z.array(visitCheckResultSchema).max(FOLLOW_UP_CHECK_LIMIT).optional()),
});
