import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { checkedInstant, instantWithOffset, unique, uuid } from "../server/fields";
import { VISIT_DELAY_CAUSES } from "./fleetCodes";
import { ENDS_TOO_EARLY, endsLater } from "./timeSpans";

// What is agreed about an engineer's visit to a machine of a fleet: its window, the road, the site, the group.

const said = (max: number) => z.string().trim().min(3).max(max);
const delayCause = z.enum(VISIT_DELAY_CAUSES.codes);

const window = z.object({ startsAt: checkedInstant, endsAt: checkedInstant });
const visitWindow = window.refine(endsLater, ENDS_TOO_EARLY);

/** As the sender last read it: each answer about a visit gives it another one. */
const versioned = z.object({ previousVersion: checkedInstant });

/** Proposes a window, or another one in place of an agreed one. */
export const visitProposalSchema = window
  .extend({
    /** Null: there is no visit yet. */
    previousVersion: checkedInstant.nullable(),
    /** Refuses the window when the engineer is no longer free. */
    checkAvailability: z.boolean().optional(),
    reason: said(500).optional(),
    delayCause: delayCause.optional(),
    /** The group visit that the request leaves. */
    fromGroupId: uuid.optional(),
  })
  .refine(endsLater, { path: ["endsAt"], message: ENDS_TOO_EARLY });
export type VisitProposal = z.infer<typeof visitProposalSchema>;

export const visitConfirmationSchema = versioned;

/** A move of an agreed window that nobody has answered yet. */
export const pendingVisitRescheduleSchema = window.extend({
  reason: z.string(),
  proposedAt: checkedInstant,
  delayCause: delayCause.optional(),
  fromGroupId: uuid.optional(),
  replyDueAt: checkedInstant.optional(),
  remindedAt: checkedInstant.optional(),
});
export type PendingVisitReschedule = z.infer<typeof pendingVisitRescheduleSchema>;

export const visitRescheduleActionSchema = versioned.extend({ action: z.enum(["REMIND", "WITHDRAW"]) });
export type VisitRescheduleAction = z.infer<typeof visitRescheduleActionSchema>;

/** The moves that were agreed on. */
export const visitRescheduleHistorySchema = z.array(
  pendingVisitRescheduleSchema.extend({
    previousStartsAt: checkedInstant,
    previousEndsAt: checkedInstant,
    confirmedAt: checkedInstant,
  }),
);
export type VisitReschedule = z.infer<typeof visitRescheduleHistorySchema>[number];

export const visitRejectionSchema = z.strictObject({
  ...versioned.shape,
  reason: said(500),
  alternative: visitWindow.optional(),
});
export type VisitRejection = z.infer<typeof visitRejectionSchema>;

/** The moves that were refused, the latest last. */
export const visitRejectionsSchema = z.array(
  z.object({
    proposal: pendingVisitRescheduleSchema,
    reason: z.string(),
    alternative: visitWindow.optional(),
    rejectedAt: checkedInstant,
  }),
);
export type RejectedVisitReschedule = z.infer<typeof visitRejectionsSchema>[number];

/** Asks for windows in which an engineer is free and his permits are valid. */
export const visitOptionsQuerySchema = z.object({
  from: instantWithOffset.optional(),
  minutes: fromText(z.int().min(15).max(1440)).optional(),
  /** Those of the engineers who could stand in. */
  backup: z.literal("1").optional(),
});

export const visitDelayReportQuerySchema = z.object({ days: z.enum(["7", "30", "90"]).default("30") });

export const journeyInputSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("DEPART") }),
  z.strictObject({ action: z.literal("DELAY"), expectedAt: instantWithOffset, reason: said(300) }),
]);
export type JourneyInput = z.infer<typeof journeyInputSchema>;

const siteStatus = z.enum(["READY", "BLOCKED"]);

/** Whether the engineer can work on the site when he comes. */
export const siteReadinessInputSchema = z
  .strictObject({ ...versioned.shape, status: siteStatus, note: z.string().trim().max(500) })
  .refine(({ status, note }) => status === "READY" || note.length >= 3, {
    path: ["note"],
    message: "Укажите, что мешает выезду",
  });
export type SiteReadinessInput = z.infer<typeof siteReadinessInputSchema>;

const obstacleTask = z.object({
  assigneeId: uuid,
  assignee: z.string(),
  dueAt: checkedInstant,
  assignedAt: checkedInstant,
  obstacle: z.string(),
  /** What was done about it. */
  result: z.string().optional(),
  reportedAt: checkedInstant.optional(),
  /** The site was said to be ready again. */
  confirmedAt: checkedInstant.optional(),
});
export type ObstacleTask = z.infer<typeof obstacleTask>;

export const storedSiteReadinessSchema = z.object({
  status: siteStatus,
  note: z.string(),
  at: checkedInstant,
  task: obstacleTask.optional(),
});
export type SiteReadiness = z.infer<typeof storedSiteReadinessSchema>;

export const siteObstacleInputSchema = z.discriminatedUnion("action", [
  z.strictObject({
    ...versioned.shape,
    action: z.literal("ASSIGN"),
    assigneeId: uuid,
    dueAt: checkedInstant,
  }),
  z.strictObject({ ...versioned.shape, action: z.literal("REPORT"), result: said(500) }),
]);
export type SiteObstacleInput = z.infer<typeof siteObstacleInputSchema>;

/** One visit for several requests. */
export const groupedVisitSchema = z.object({
  requestIds: unique(uuid, 7, (id) => id, "Выберите каждую заявку один раз").min(1),
  startsAt: checkedInstant,
  minutesPerRequest: z.int().min(30).max(240).multipleOf(30),
});
export type GroupedVisit = z.infer<typeof groupedVisitSchema>;

export const visitGroupConfirmSchema = versioned.extend({ groupId: uuid });

/** What keeps one machine of the group from being worked on; null: nothing any more. */
export const visitMachineBlockSchema = versioned.extend({ reason: said(500).nullable() });
export type VisitMachineBlock = z.infer<typeof visitMachineBlockSchema>;

export const visitGroupPreparationSchema = z.object({
  tools: z.string().trim().max(500),
  prepared: z.boolean(),
});
/** The version is that of the machine's own preparation. */
export const visitGroupPreparationInputSchema = visitGroupPreparationSchema.extend(versioned.shape);
export type VisitGroupPreparationInput = z.infer<typeof visitGroupPreparationInputSchema>;

export const storedVisitGroupPreparationSchema = z.object({
  tools: z.string(),
  preparedAt: checkedInstant.nullable(),
});
export type VisitGroupPreparation = z.infer<typeof storedVisitGroupPreparationSchema>;
