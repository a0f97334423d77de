import { z } from "zod";
import { VAT_RATES } from "@/model/money/money";
import { fromText } from "@/model/server/bodyFields";
import { day, instant, uuid } from "@/model/server/fields";
import { ESTIMATE_STATUSES, estimateBlank } from "./estimateRules";
import { ESTIMATE_LIMITS, TERMS } from "./estimateTotals";

/** An emptied field may also arrive as null, which is 0 like an empty text. */
const typedNumber = (number: z.ZodNumber) =>
  z.preprocess((value: unknown) => (value === null ? 0 : value), fromText(number));

/** Roubles. */
export const estimateMoney = typedNumber(
  z.number("Сумма — числом").min(0, "Не меньше нуля").max(ESTIMATE_LIMITS.MAX_TOTAL),
);

const amount = (notANumber: string, max: number) =>
  typedNumber(z.number(notANumber).positive("Больше нуля").max(max));
const clearable = (max: number) =>
  z.preprocess(estimateBlank, z.string().trim().max(max).nullish()).optional();

const workLine = z.object({
  kind: z.literal("WORK"),
  name: z.string().trim().min(2, "Что за работа").max(300),
  hours: amount("Часы — числом", 10_000),
  /** Per hour. */
  rate: estimateMoney,
});
const partLine = z.object({
  kind: z.literal("PART"),
  name: z.string().trim().min(2, "Что за запчасть").max(300),
  article: clearable(100),
  quantity: amount("Количество — числом", 100_000),
  unit: z.string().trim().min(1).max(20).default("шт"),
  price: estimateMoney,
});
export const estimateLineSchema = z.discriminatedUnion("kind", [workLine, partLine]);
export type EstimateLine = z.infer<typeof estimateLineSchema>;

const vatRate = z.union(VAT_RATES.map((rate) => z.literal(rate)));

export const estimateSchema = z.object({
  lines: z.array(estimateLineSchema).min(1, "Добавьте хотя бы одну строку").max(ESTIMATE_LIMITS.MAX_LINES),
  vatRate: vatRate.default(null),
  comment: clearable(2000),
  /** The day until which it holds. */
  validUntil: day.nullish(),
});
export type EstimateInput = z.infer<typeof estimateSchema>;

const terms = {
  /** Working time. */
  leadDays: z.int().min(TERMS.leadDays.least).max(TERMS.leadDays.most),
  warrantyMonths: z.int().min(TERMS.warrantyMonths.least).max(TERMS.warrantyMonths.most),
};

/** One of the ways to repair that the customer chooses from. */
export const estimateOptionSchema = estimateSchema.extend({
  name: z.string().trim().min(2).max(100),
  ...terms,
});
export type EstimateOptionInput = z.infer<typeof estimateOptionSchema>;

export const estimateOptionsSchema = z.object({
  options: z
    .array(estimateOptionSchema)
    .min(2)
    .max(ESTIMATE_LIMITS.MAX_OPTIONS)
    .refine(
      (options) => new Set(options.map(({ name }) => name.toLowerCase())).size === options.length,
      "Названия вариантов должны различаться",
    ),
});

/** An option after the customer's remarks: its lines stay, their prices and the terms may change. */
export const estimateOptionRevisionSchema = z.object({
  /** One for each line, in their order. */
  prices: z.array(z.number().min(0).max(ESTIMATE_LIMITS.MAX_TOTAL)).min(1).max(ESTIMATE_LIMITS.MAX_LINES),
  ...terms,
  validUntil: day.nullable(),
});
export type EstimateOptionRevision = z.infer<typeof estimateOptionRevisionSchema>;

export const rejectEstimateSchema = z.object({
  reason: z.string().trim().min(3, "Почему отклоняете — подрядчик увидит").max(1000),
});

const lineNote = z.object({
  lineIndex: z
    .int()
    .min(0)
    .max(ESTIMATE_LIMITS.MAX_LINES - 1),
  note: z.string().trim().min(3).max(500),
});
export const estimateLineNotesSchema = z
  .array(lineNote)
  .max(ESTIMATE_LIMITS.MAX_LINES)
  .refine(
    (notes) => new Set(notes.map(({ lineIndex }) => lineIndex)).size === notes.length,
    "Оставьте одно замечание на строку",
  );

/** Asks the contractor for a new version. */
export const refreshEstimateSchema = z.object({
  note: z.string().trim().max(1000).optional(),
  lineNotes: estimateLineNotesSchema.optional(),
});
export type EstimateRefresh = z.infer<typeof refreshEstimateSchema>;

const total = { total: z.number() };

/** An estimate as the server keeps it. */
export const estimateDtoSchema = z.object({
  id: uuid,
  status: z.enum(ESTIMATE_STATUSES),
  /** Its day has passed. */
  expired: z.boolean(),
  /** With VAT. */
  total: z.number(),
  vatRate: vatRate,
  lines: z.array(z.discriminatedUnion("kind", [workLine.extend(total), partLine.extend(total)])),
  comment: z.string().nullable(),
  validUntil: day.nullable(),
  createdAt: instant,
  /** None for a contractor outside the platform. */
  contractor: z.object({ id: uuid, name: z.string() }).nullable(),
  /** The customer entered it for a contractor outside the platform. */
  external: z.boolean(),
  option: z.object({ name: z.string(), leadDays: z.int(), warrantyMonths: z.int() }).nullable(),
  /** The option that this one is the revision of. */
  replacesOptionId: uuid.nullish(),
  /** When the customer asked for a new version, and what he wrote. */
  refreshRequestedAt: instant.nullable(),
  refreshRequestNote: z.string().nullable(),
  refreshLineNotes: z.array(lineNote).nullish(),
  rejectReason: z.string().nullish(),
  /** For a request under an agreement with a budget limit. */
  agreementBudget: z
    .object({
      /** Of the limit once this estimate is approved; negative above the limit. */
      remainingAfter: z.number(),
      /** Open requests of the agreement that have no amount yet. */
      openUnpriced: z.int(),
    })
    .nullish(),
});
export type Estimate = z.infer<typeof estimateDtoSchema>;
export type StoredEstimateLine = Estimate["lines"][number];
export type AgreementBudget = NonNullable<Estimate["agreementBudget"]>;
