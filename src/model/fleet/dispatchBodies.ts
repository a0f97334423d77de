import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { checkedInstant, day, uuid } from "../server/fields";
import { DEFAULT_FLEET_ACK_MINUTES, FLEET_ATTENTION_KINDS, FLEET_DELAY_REASONS } from "./fleetCodes";

// What fleet dispatchers send: the next steps of events, shift handovers, covers, and the calendar's queries.

const branchName = z.string().trim().min(1).max(120);
const branchQuery = z.string().trim().max(120).optional();

export const fleetAttentionKindSchema = z.enum(FLEET_ATTENTION_KINDS);
export const fleetDelayReasonSchema = z.enum(FLEET_DELAY_REASONS.codes);

/** Assigns or changes the next step of an event, or completes it. */
export const fleetFollowUpSchema = z.union([
  z.object({
    assigneeId: uuid,
    dueAt: checkedInstant,
    reason: z.string().trim().min(1).max(240).optional(),
    reasonCategory: fleetDelayReasonSchema.optional(),
  }),
  z.object({ done: z.literal(true) }),
]);
export type FleetFollowUpInput = z.input<typeof fleetFollowUpSchema>;

export const fleetTaskHistoryQuerySchema = z.union([
  z.strictObject({ equipmentId: uuid }),
  z.strictObject({ requestId: uuid }),
]);

export const fleetHandoverQuerySchema = z.object({ branch: branchQuery });

const recipient = {
  recipientId: uuid,
  /** The time that the recipient has to acknowledge. */
  ackMinutes: z.int().min(5).max(240).default(DEFAULT_FLEET_ACK_MINUTES),
};

export const fleetHandoverInputSchema = z.object({
  /** Made on the phone: the same one sent again is the same handover. */
  id: uuid,
  branchName: branchName.nullable(),
  ...recipient,
  note: z.string().trim().max(500).default(""),
});
export type FleetHandoverInput = z.input<typeof fleetHandoverInputSchema>;

/** Hands the same shift to someone else. */
export const fleetHandoverReplaceSchema = z.object({
  ...recipient,
  /** As the sender last saw it: the version of the handover. */
  previousDueAt: checkedInstant,
});
export type FleetHandoverReplaceInput = z.input<typeof fleetHandoverReplaceSchema>;

/** A change of recipient as it is kept; a user who was deleted since is null. */
export const fleetHandoverRecipientChangeSchema = z.object({
  recipientId: uuid.nullable(),
  recipient: z.string().nullable(),
  /** Holds from the change on. */
  ackDueAt: checkedInstant,
});

/** The events as they stood when the shift was handed over. */
export const fleetHandoverSnapshotSchema = z.array(
  z.object({
    kind: fleetAttentionKindSchema,
    sourceId: uuid,
    equipmentId: uuid,
    requestId: uuid.nullable(),
    /** Of the request or the machine. */
    number: z.string(),
    since: checkedInstant.nullable(),
    dueAt: checkedInstant.nullable(),
    assignee: z.string().nullable(),
    assigneeId: uuid.nullish(),
  }),
);
export type FleetHandoverSnapshot = z.infer<typeof fleetHandoverSnapshotSchema>;

/** Lets a dispatcher cover another branch. */
export const fleetDispatcherCoverSchema = z.object({
  dispatcherId: uuid,
  branchName,
  startsAt: checkedInstant,
  endsAt: checkedInstant,
});
export type FleetDispatcherCoverInput = z.input<typeof fleetDispatcherCoverSchema>;

/** The cover in whose branch the dispatcher works from now on; null is his own branch. */
export const fleetDispatcherSwitchSchema = z.object({ coverId: uuid.nullable() });

export const fleetCalendarQuerySchema = z.object({
  start: day.optional(),
  branch: branchQuery,
  /** Of the requests that have no date yet. */
  queuePage: fromText(z.int().min(1).max(100_000)).optional(),
});

export const fleetCalendarConflictQuerySchema = z.object({
  equipmentId: uuid,
  date: day,
  /** The request that is being planned. */
  requestId: uuid.optional(),
});
