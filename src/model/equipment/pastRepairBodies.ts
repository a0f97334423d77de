/*
 * Validates the record of a repair that already took place, along with the fields that go with its
 * files: the kind on upload and the `inPassport` mark on a change. The day of the repair must
 * exist in the calendar, and `isPast` sets how far it may run ahead of the clock.
 */
import { z } from "zod";
import { ARCHIVE_FILE_KINDS } from "../requests/archiveKinds";
import { fromText } from "../server/bodyFields";
import { isRealDay } from "../time/days";
import { PAST_REPAIR_TYPES } from "./pastRepairTypes";

const DAY_MS = 86_400_000;

/** Noon in Moscow lies at most a day ahead: in the country's east that day has begun. */
const isPast = (day: string) => Date.parse(`${day}T09:00:00Z`) <= Date.now() + DAY_MS;

/**
 * Days compare as text: "1990-01-01" is longer than "1990" and so comes after it, while
 * "1989-12-31" comes before.
 */
export const pastRepairSchema = z.object({
  date: z
    .string()
    .regex(/^\d{4}-\d{2}-\d{2}$/, "Дата работ — ГГГГ-ММ-ДД")
    .refine(
      (day) => isRealDay(day) && day >= "1990" && isPast(day),
      "Дата работ — не раньше 1990 года и не в будущем",
    ),
  type: z.enum(PAST_REPAIR_TYPES),
  report: z.string().trim().min(5, "Что сделано — не короче 5 символов").max(4000),
  problem: z.string().trim().max(2000).optional(),
  siteId: z.uuid("Выберите объект"),
  engineHours: fromText(z.int().min(0).max(1_000_000)).optional(),
  workHours: fromText(z.number().min(0).max(1000)).optional(),
  parts: z.string().trim().max(2000).optional(),
  executor: z.string().trim().max(200).optional(),
});
export type PastRepairInput = z.input<typeof pastRepairSchema>;

/** Goes with an uploaded file. */
export const archiveFileFieldsSchema = z.object({ kind: z.enum(ARCHIVE_FILE_KINDS) });
/**
 * Strict, so an unknown key is refused instead of dropped.
 */
export const archiveFileUpdateSchema = z.strictObject({ inPassport: z.boolean() });
