import { z } from "zod";
import { checkedInstant, day, uuid } from "../server/fields";
import { REPAIR_VERIFICATION_OUTCOMES } from "./repeatCodes";

export const repairRepeatReportQuerySchema = z.object({ days: z.enum(["30", "90", "180"]).default("90") });

const text = (most: number) => z.string().trim().min(3).max(most);
const step = {
  /** The earlier repair of the pair. */
  previousId: uuid,
  /** The task's version as last read. */
  previousVersion: checkedInstant,
};

/** A step in the review of a repair that repeats an earlier one. */
export const repairRepeatTaskInputSchema = z.discriminatedUnion("action", [
  z.strictObject({
    ...step,
    action: z.literal("ASSIGN"),
    /** None while the pair has no task. */
    previousVersion: checkedInstant.nullable(),
    assigneeId: uuid,
    dueOn: day,
    description: text(1000),
  }),
  z.strictObject({ ...step, action: z.literal("COMPLETE"), resolution: text(1500) }),
  z.strictObject({
    ...step,
    action: z.literal("PLAN_CHECK"),
    dueOn: day,
    description: text(1000),
    /** Of the machine's next repair. */
    relatedNumber: z.string().trim().max(60).optional(),
  }),
  z.strictObject({
    ...step,
    action: z.literal("CHECK_RESULT"),
    outcome: z.enum(REPAIR_VERIFICATION_OUTCOMES),
    result: text(1500),
  }),
]);
export type RepairRepeatTaskInput = z.input<typeof repairRepeatTaskInputSchema>;

/** The check of a decision as it is kept with its task; without an outcome it is still to come. */
export const storedRepairVerificationSchema = z.strictObject({
  dueOn: day,
  description: z.string(),
  relatedId: uuid.optional(),
  outcome: z.enum(REPAIR_VERIFICATION_OUTCOMES).optional(),
  result: z.string().optional(),
  checkedAt: checkedInstant.optional(),
});
