/*
 * Defines the shapes of a warranty visit's requests and of its stored move and report. Requests
 * are strict objects, so an unknown key is refused; the stored shapes are plain objects, which
 * drop unknown keys instead. Answers and actions carry the version of the visit they refer to, and
 * the two about a report name that report's version too. The length limits come from
 * WARRANTY_VISIT_LIMITS, and types for callers are derived from the schemas.
 */
import { z } from "zod";
import { checkedInstant, instantWithOffset, uuid } from "../server/fields";
import { WARRANTY_VISIT_LIMITS, warrantyVisitStages } from "./visitCodes";

// What the parties to a visit under the maker's warranty send each other, and what comes back inside the visit.

const { TEXT_MIN, TEXT_MAX, ANSWER_MAX, MAX_PHOTOS } = WARRANTY_VISIT_LIMITS;

/**
 * A rule over the whole body would otherwise report no field; the path puts the message at the
 * note.
 */
const NO_REASON = { path: ["note"], error: "Укажите причину отказа" };
/**
 * Trimming comes before the length checks, so blanks don't help to reach the minimum.
 */
const text = z.string().trim().min(TEXT_MIN).max(TEXT_MAX);
/**
 * It has no minimum, as a consent needs no words; a refusal gets its own check where one is due.
 */
const note = z.string().trim().max(TEXT_MAX);
const photoIds = z.array(uuid).max(MAX_PHOTOS);
const decision = z.enum(["APPROVE", "DECLINE"]);

export const warrantyVisitProposalSchema = z.strictObject({
  startsAt: instantWithOffset,
  work: text,
  crewRequested: z.boolean(),
});
export type WarrantyVisitProposal = z.infer<typeof warrantyVisitProposalSchema>;

/** The fleet's or the factory's answer to a proposal. */
export const warrantyVisitAnswerSchema = z
  .strictObject({
    version: checkedInstant,
    action: z.enum(["APPROVE", "DECLINE", "ALLOW_CREW"]),
    allowCrew: z.boolean(),
    note: z.string().trim().max(ANSWER_MAX).default(""),
  })
  .refine(({ action, note }) => action !== "DECLINE" || note !== "", NO_REASON);
/**
 * The input type, since the note has a default and a sender may leave it out.
 */
export type WarrantyVisitAnswer = z.input<typeof warrantyVisitAnswerSchema>;

export const fleetWarrantyVisitsQuerySchema = z.strictObject({ equipmentId: uuid.optional() });

/**
 * The literal name lets the union pick one member by its action. Each member is strict, so a field
 * of another action is refused: WITHDRAW with a note fails.
 */
const action = <A extends string, Fields extends z.ZodRawShape>(name: A, fields: Fields) =>
  z.strictObject({ action: z.literal(name), version: checkedInstant, ...fields });

/** What the service does with its visit. */
export const warrantyVisitActionSchema = z.discriminatedUnion("action", [
  action("WITHDRAW", {}),
  action("REQUEST_CREW", {}),
  action("MOVE", { startsAt: instantWithOffset, note: text }),
  action("CANCEL_MOVE", {}),
  action("RETURN_REPORT", { reportVersion: checkedInstant, note: text }),
  action("ACCEPT_REPORT", { reportVersion: checkedInstant, photoIds }),
]);
export type WarrantyVisitAction = z.infer<typeof warrantyVisitActionSchema>;

/**
 * Stricter than the answer to a proposal: a refusal needs TEXT_MIN characters after trimming, so
 * "рано" fails and "рано!" passes.
 */
export const warrantyVisitMoveAnswerSchema = z
  .strictObject({ version: checkedInstant, decision, note: note.default("") })
  .refine(({ decision, note }) => decision !== "DECLINE" || note.length >= TEXT_MIN, NO_REASON);
export type WarrantyVisitMoveAnswer = z.input<typeof warrantyVisitMoveAnswerSchema>;

/**
 * The decisions form a partial record because parties answer one by one; a full record over the
 * stages would demand all three at once.
 */
export const warrantyVisitStoredMoveSchema = z.object({
  startsAt: checkedInstant,
  previousStartsAt: checkedInstant,
  proposedAt: checkedInstant,
  note,
  status: z.enum(["PENDING", "APPROVED", "DECLINED", "WITHDRAWN"]),
  /** The request of the crew from outside. */
  crewCopyId: uuid.nullable(),
  decisions: z.partialRecord(z.enum(warrantyVisitStages), z.object({ decision, at: checkedInstant, note })),
});
export type WarrantyVisitMove = z.infer<typeof warrantyVisitStoredMoveSchema>;

/** The report of the crew from outside. */
export const warrantyVisitReportSchema = z.object({
  version: checkedInstant,
  body: z.string(),
  hours: z.number().nullable(),
  engineHours: z.number().nullable(),
  photoIds,
});
export type WarrantyVisitReport = z.infer<typeof warrantyVisitReportSchema>;

/** What the service made of the report. */
export const warrantyVisitStoredReportSchema = z.object({
  review: z.enum(["RETURNED", "PUBLISHED"]),
  report: warrantyVisitReportSchema,
  note: z.string().nullable(),
  reviewedAt: checkedInstant,
});
export type WarrantyVisitReportReview = z.infer<typeof warrantyVisitStoredReportSchema>;
