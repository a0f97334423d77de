import { z } from "zod";
import { checkedInstant, day, uuid } from "../server/fields";
import {
  WARRANTY_CONCLUSIONS,
  WARRANTY_MATERIAL_KINDS,
  WARRANTY_PLAN_LIMITS,
  WARRANTY_RESPONSES,
  WARRANTY_REVIEWS,
} from "./repeatCodes";

// A repair that did not hold: what the service and its customer send each other, and what is kept of it.

const text = (min: number, max: number) => z.string().trim().min(min).max(max);

export const warrantyMaterialKindSchema = z.enum(WARRANTY_MATERIAL_KINDS);
const requiredMaterials = z
  .array(warrantyMaterialKindSchema)
  .max(3)
  .transform((kinds) => [...new Set(kinds)])
  .optional();

/** The service's answer to a case, and the customer's to its request for materials. */
export const warrantyResponseInputSchema = z.discriminatedUnion("action", [
  z.strictObject({ action: z.literal("TAKE"), dueOn: day, note: text(0, 1500) }),
  z.strictObject({ action: z.literal("REQUEST_MATERIALS"), note: text(3, 1500), requiredMaterials }),
  z.strictObject({ action: z.literal("PROVIDE_MATERIALS"), note: text(3, 1500) }),
]);
export type WarrantyResponseInput = z.input<typeof warrantyResponseInputSchema>;

export const storedWarrantyResponseSchema = z.object({
  status: z.enum(WARRANTY_RESPONSES),
  note: z.string(),
  /** The day by which the service has promised its answer. */
  dueOn: day.nullable(),
  updatedAt: checkedInstant,
  responsibleId: uuid.optional(),
  requiredMaterials,
});

export const warrantyInboxQuerySchema = z.object({ overdue: z.literal("1").optional() });

/** The texts that go with a customer's files. */
export const warrantyMaterialsUploadSchema = z.strictObject({
  note: text(0, 1500).default(""),
  /** The returned file that this one replaces. */
  replacesId: uuid.optional(),
});

export const warrantyFileReviewSchema = z
  .strictObject({ status: z.enum(WARRANTY_REVIEWS), note: text(0, 500) })
  .refine(({ status, note }) => status !== "RETURNED" || note.length >= 3, {
    path: ["note"],
    message: "Укажите причину возврата файла",
  });
export type WarrantyFileReview = z.input<typeof warrantyFileReviewSchema>;

export const storedWarrantyFileReviewSchema = z.object({
  status: z.enum(WARRANTY_REVIEWS),
  note: z.string(),
  at: checkedInstant,
});

const works = { coveredWork: text(0, 1500), paidWork: text(0, 1500) };
const hasWork = (body: { coveredWork: string; paidWork: string }) => !!(body.coveredWork || body.paidWork);

/** What the service does under warranty and what not, and what the customer says to it. */
export const warrantyConclusionInputSchema = z.discriminatedUnion("action", [
  z
    .strictObject({ action: z.literal("SEND"), ...works, reason: text(3, 1500) })
    .refine(hasWork, "Укажите условия работ"),
  z.strictObject({ action: z.literal("ACCEPT") }),
  z.strictObject({ action: z.literal("QUESTION"), question: text(3, 1500) }),
]);
export type WarrantyConclusionInput = z.input<typeof warrantyConclusionInputSchema>;

export const storedWarrantyConclusionSchema = z.object({
  status: z.enum(WARRANTY_CONCLUSIONS),
  coveredWork: z.string(),
  paidWork: z.string(),
  reason: z.string(),
  updatedAt: checkedInstant,
  question: z.string().optional(),
});
/** The oldest first. */
export const storedWarrantyConclusionHistorySchema = z.array(
  storedWarrantyConclusionSchema.extend({ version: z.int().min(1) }),
);

export const warrantyWindowSchema = z.strictObject({ startsAt: checkedInstant, endsAt: checkedInstant });
const windows = z.array(warrantyWindowSchema).min(1).max(WARRANTY_PLAN_LIMITS.WINDOWS);
const task = text(3, 250);
const reason = text(3, 500);

export const warrantyWindowQuerySchema = z.object({ assigneeId: uuid, from: day });

/** The steps by which both sides agree on the covered works and their time. */
export const warrantyWorkPlanInputSchema = z.discriminatedUnion("action", [
  z.strictObject({
    action: z.literal("PLAN"),
    assigneeId: uuid,
    scheduledOn: day,
    tasks: z.array(task).min(1).max(WARRANTY_PLAN_LIMITS.WORKS),
    windows: windows.optional(),
  }),
  z.strictObject({ action: z.literal("DONE"), taskId: uuid, result: reason }),
  z.strictObject({ action: z.literal("CONFIRM_DATE"), startsAt: checkedInstant.optional() }),
  z.strictObject({ action: z.literal("REQUEST_RESCHEDULE"), reason }),
  z.strictObject({ action: z.literal("PROPOSE_MOVE"), windows, reason }),
  z.strictObject({ action: z.literal("CONFIRM_MOVE"), startsAt: checkedInstant }),
]);
export type WarrantyWorkPlanInput = z.input<typeof warrantyWorkPlanInputSchema>;

export const storedWarrantyWorkPlanSchema = z.object({
  assigneeId: uuid,
  scheduledOn: day,
  updatedAt: checkedInstant,
  /** Offered with the plan. */
  windows: z.array(warrantyWindowSchema).optional(),
  /** Agreed on. */
  booking: warrantyWindowSchema.optional(),
  /** Without windows it asks for a move, with them it proposes one. */
  move: z.object({ reason, windows: windows.optional() }).optional(),
  lastMove: z.object({ from: warrantyWindowSchema, reason: z.string(), at: checkedInstant }).optional(),
  dateResponse: z
    .discriminatedUnion("status", [
      z.object({ status: z.literal("CONFIRMED"), at: checkedInstant }),
      z.object({ status: z.literal("RESCHEDULE"), at: checkedInstant, reason: z.string() }),
    ])
    .optional(),
  tasks: z.array(
    z.object({
      id: uuid,
      title: task,
      completedAt: checkedInstant.optional(),
      result: z.string().optional(),
    }),
  ),
});

/** What the customer fixes on his repeat request. */
export const repeatWarrantyInputSchema = z
  .strictObject({ ...works, reason: text(3, 700) })
  .refine(hasWork, "Укажите согласованный объём работ");

/** The first repair. */
const link = { originalId: uuid, repeatDefect: z.literal(true).optional() };

/** Kept with a repeat request: the decision, or before it the link alone. */
export const storedRepeatWarrantySchema = z.union([
  z.object({
    coveredWork: z.string(),
    paidWork: z.string(),
    reason: z.string(),
    ...link,
    at: checkedInstant,
    by: uuid,
  }),
  z.strictObject(link),
]);
