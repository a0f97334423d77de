import { z } from "zod";
import { checkedInstant } from "../server/fields";

/** One question to the customer. */
export const requestClarificationSchema = z.strictObject({
  question: z.string().trim().min(3).max(500),
  photoRequired: z.boolean().default(false),
  dueAt: checkedInstant.nullish(),
});

export const requestClarificationCreateSchema = z.union([
  z.strictObject({ questions: z.array(requestClarificationSchema).min(1).max(10) }),
  requestClarificationSchema,
]);

/** The text of an answer, which comes as a form. */
export const requestClarificationAnswerSchema = z.object({ answer: z.string().trim().max(1000).default("") });

/** Names the answer that the user has seen. */
export const clarificationReviewSchema = z.object({ answerVersion: checkedInstant.optional() });
export const clarificationReturnSchema = z.object({
  answerVersion: checkedInstant,
  reason: z.string().trim().min(3).max(500),
});
export const clarificationDueSchema = z.object({ dueAt: checkedInstant.nullable() });
