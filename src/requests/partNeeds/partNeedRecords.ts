/*
 * Defines the shapes of a need for parts: what the form sends, what a decision on it carries, and
 * what the server returns. The input and the returned need share one line schema, so a limit
 * changed there applies to both. The messages are for users to read: `buildPartNeedBody` shows the
 * first one, with its first letter lowered after a position number.
 */
import { z } from "zod";
import { clearableText, fromText, maxSymbols } from "@/model/server/bodyFields";
import { instant, typeErrors, uuid } from "@/model/server/fields";
import { PART_UNITS } from "@/parts/partUnits";
import { MAX_PART_NEED_PHOTOS, PART_NEED_STATUSES } from "./partNeedStatuses";

/**
 * Serves both a missing name and a blank one, as trimming comes before the length check.
 */
const NO_NAME = "Укажите наименование";
/**
 * Inclusive: 1,000,000 passes and 1,000,001 doesn't.
 */
const MAX_QUANTITY = 1_000_000;

export const partNeedLineSchema = z.object({
  name: z.string(NO_NAME).trim().min(1, NO_NAME).max(200, maxSymbols(200)),
  article: clearableText(100, maxSymbols(100)).nullable().default(null),
  quantity: fromText(
    z
      .number("Укажите количество числом")
      .positive("Количество больше нуля")
      .max(MAX_QUANTITY, "Слишком большое количество"),
  ),
  unit: z.enum(PART_UNITS, "Выберите единицу"),
});
/**
 * The type after parsing, with defaults applied: an omitted article is null.
 */
export type PartNeedLine = z.infer<typeof partNeedLineSchema>;

/**
 * Used twice, for a list that is absent and for one that is empty.
 */
const NO_LINES = "Добавьте хотя бы одну позицию";

/** What an engineer asks for. */
export const partNeedSchema = z.object({
  comment: clearableText(500, maxSymbols(500)).nullable().default(null),
  lines: z
    .array(partNeedLineSchema, typeErrors({ required: NO_LINES }))
    .min(1, NO_LINES)
    .max(20, "Не больше 20 позиций"),
});
export type PartNeedInput = z.infer<typeof partNeedSchema>;

/**
 * The three-character minimum counts trimmed text, so " да " has two and gets this message.
 */
const NO_REASON = "Напишите причину";

export const partNeedRejectSchema = z.object({
  comment: z.string(NO_REASON).trim().min(3, NO_REASON).max(500, maxSymbols(500)),
});

/** Links a need to the price request made from it. */
export const partNeedQuotedSchema = z.object({ quoteId: z.uuid("Укажите запрос цены") });

/** An engineer's request for parts as the server keeps it. */
export const partNeedDtoSchema = z.strictObject({
  id: uuid,
  lines: z.array(partNeedLineSchema),
  comment: z.string().nullable(),
  photos: z.array(z.strictObject({ id: uuid, url: z.string() })).max(MAX_PART_NEED_PHOTOS),
  status: z.enum(PART_NEED_STATUSES),
  /** Why it was refused. */
  decisionComment: z.string().nullable(),
  /** The price request made from it. */
  quote: z.strictObject({ number: z.string() }).nullable(),
  createdBy: z.strictObject({ fullName: z.string() }),
  createdAt: instant,
});
export type PartNeed = z.infer<typeof partNeedDtoSchema>;
