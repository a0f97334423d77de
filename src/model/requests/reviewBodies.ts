import { z } from "zod";
import { PART_SOURCES } from "../parts/partSources";
import { clearableText, fromText, idSchema } from "../server/bodyFields";
import { checkedInstant, uuid, vatRate } from "../server/fields";
import { LIMITS } from "../server/limits";
import { normalizeDiagnosticCode } from "./diagnostics";
import { NO_PART_NAME, NO_QUANTITY, TOO_MANY_HOURS } from "./reportBodies";

/** With `id` a line removes or prices a part of the request; without, it adds one. */
const pricingLine = z.object({
  id: uuid.optional(),
  remove: z.literal(true).optional(),
  name: z.string().trim().min(1, NO_PART_NAME).max(200).optional(),
  article: z.string().trim().max(100).nullish(),
  quantity: fromText(z.number().positive(NO_QUANTITY)).optional(),
  unit: z.string().trim().min(1).max(20).optional(),
  unitPrice: fromText(z.number().min(0)).nullish(),
  source: z.enum(PART_SOURCES).nullish(),
  lotId: idSchema.nullish(),
  warehouseId: uuid.nullish(),
  partId: uuid.nullish(),
});

/** What a request is priced with before it is closed. */
export const pricingSchema = z.object({
  /** Roubles per hour, for this request alone. */
  laborRate: fromText(z.number().min(0)).nullish(),
  vatRate: vatRate.nullish(),
  engineerHours: fromText(
    z.number().positive("Укажите нормо-часы").max(LIMITS.MAX_ENGINEER_HOURS, TOO_MANY_HOURS),
  ).optional(),
  engineerReport: z
    .string()
    .trim()
    .min(LIMITS.MIN_ENGINEER_REPORT_LENGTH, `Отчёт — не менее ${LIMITS.MIN_ENGINEER_REPORT_LENGTH} символов`)
    .optional(),
  parts: z.array(pricingLine).max(50).default([]),
});
export type PricingPayload = z.input<typeof pricingSchema>;

const CODE_TOO_LONG = "До 80 символов";

export const requestDiagnosticsSchema = z.object({
  failedUnit: clearableText(200),
  symptom: clearableText(300),
  // The normal form can be longer than the code as typed.
  code: z
    .string()
    .trim()
    .max(80, CODE_TOO_LONG)
    .transform(normalizeDiagnosticCode)
    .pipe(clearableText(80, CODE_TOO_LONG)),
});

export const diagnosticResolutionInputSchema = z.object({
  checks: z.string().trim().min(3, "Укажите, что проверили").max(800),
  cause: z.string().trim().min(3, "Укажите подтверждённую причину").max(500),
  solution: z.string().trim().min(3, "Укажите, что устранило неисправность").max(800),
});

/** The resolution as the platform keeps it. */
export const diagnosticResolutionSchema = diagnosticResolutionInputSchema.extend({
  confirmedAt: checkedInstant,
});

/** A customer's answer to one difference between the estimate and the act. */
export const estimateActDecisionInputSchema = z.object({
  /** Names the row. */
  key: z.string().regex(/^[0-9a-f]{64}$/),
  decision: z.enum(["APPROVED", "RETURNED"]),
  comment: z.string().trim().min(3, "Добавьте комментарий").max(500),
});

/** The decision as the platform keeps it. */
export const estimateActDecisionSchema = estimateActDecisionInputSchema.extend({
  decidedAt: checkedInstant,
});
