/*
 * Validates the filters for figures across companies and the switch for external repair history.
 * Demo organisations are left out unless asked for, and numbers may come as query text.
 */
import { z } from "zod";
import { REQUEST_STATUSES } from "../requests/requestCodes";
import { fromText, idSchema } from "../server/bodyFields";
import { isRealDay } from "../time/days";

// What the platform's owner asks of the figures of all companies.

const dayText = z
  .string()
  .regex(/^\d{4}-\d{2}-\d{2}$/, { error: "Дата в формате ГГГГ-ММ-ДД", abort: true })
  .refine(isRealDay, "Такой даты нет");

/** Organisations that only show the platform count as well, or they don't. */
const demo = z.enum(["include", "exclude"]).default("exclude");

/**
 * Days in YYYY-MM-DD form sort as text in calendar order, so a plain string comparison suffices.
 * Equal days pass as a period of one day, and a period open at either end isn't compared.
 */
export const platformRepairStatsQuerySchema = z
  .object({ demo, dateFrom: dayText.optional(), dateTo: dayText.optional() })
  .refine(({ dateFrom, dateTo }) => !dateFrom || !dateTo || dateFrom <= dateTo, {
    path: ["dateTo"],
    message: "Дата окончания раньше даты начала",
  });

export const platformOverviewQuerySchema = z.object({
  weeks: fromText(z.int().min(4, "Не меньше 4 недель").max(52, "Не больше 52 недель")).default(12),
  demo,
});

export const platformRequestsQuerySchema = z.object({
  companyId: idSchema.optional(),
  status: z.enum(REQUEST_STATUSES).optional(),
  dateFrom: dayText.optional(),
  dateTo: dayText.optional(),
  demo,
  page: fromText(z.int().min(1)).default(1),
  pageSize: fromText(z.int().min(1).max(100)).default(50),
});

/**
 * A real boolean is required: the text "true" is refused.
 */
export const externalRepairHistorySchema = z.strictObject({ enabled: z.boolean() });
