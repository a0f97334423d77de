import { z } from "zod";
import { fromJson } from "../server/bodyFields";
import { uuid } from "../server/fields";
import { REPORT_LENGTH } from "./reportLimits";

/** The answers of a check after a repair. */
const checkAnswers = z
  .array(z.strictObject({ id: z.string().max(30), passed: z.boolean() }))
  .min(1)
  .max(8);

/** An operator tells the dispatchers of a breakdown. The form also carries photos. */
export const operatorReportSchema = z.object({
  equipmentId: z.uuid("Выберите машину"),
  /** The downtime whose repair has not held. */
  repeatForDowntimeId: uuid.optional(),
  checkAnswers: z.preprocess(fromJson, checkAnswers.optional()),
  description: z
    .string()
    .trim()
    .min(REPORT_LENGTH.min, "Опишите, что случилось — хотя бы пару слов")
    .max(REPORT_LENGTH.max),
  /** Whether the machine stands still. */
  machineDown: z
    .union([z.boolean(), z.enum(["true", "false"]).transform((text) => text === "true")])
    .default(false),
});
export type OperatorReportInput = z.input<typeof operatorReportSchema>;

/** The operator confirms a repair. A check without steps is confirmed without answers. */
export const repairCheckInputSchema = z.object({ answers: checkAnswers.optional() }).default({});
