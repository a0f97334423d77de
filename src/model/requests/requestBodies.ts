/*
 * Defines the bodies that create, change, assign, cancel, return and decline a request. The schema
 * for changes is derived from the one for creation, so a rule added to a shared field holds for
 * both. Assignment may carry a visit window, whose two ends are checked against each other.
 */
import { z } from "zod";
import {
  contactFields,
  fromText,
  idSchema,
  instantSchema,
  maxSymbols,
  reasonSchema,
} from "../server/bodyFields";
import { checkedInstant } from "../server/fields";
import { LIMITS } from "../server/limits";
import { plannedHoursSchema } from "../time/workHours";
import { HANDOVER_NOTE_MAX } from "./assignment";
import { PRIORITIES, REQUEST_TYPES } from "./requestCodes";

/**
 * The limit of 20 work types is checked before repeats are removed, so 21 ids are refused even if
 * some are equal. The Set keeps the order of first occurrence.
 */
export const createRequestSchema = z.object({
  title: z
    .string()
    .trim()
    .min(3, "Заголовок слишком короткий")
    .max(LIMITS.MAX_TITLE_LENGTH, maxSymbols(LIMITS.MAX_TITLE_LENGTH)),
  description: z.string().trim().min(1, "Заполните описание"),
  type: z.enum(REQUEST_TYPES),
  priority: z.enum(PRIORITIES).default("NORMAL"),
  equipmentId: idSchema,
  siteId: idSchema,
  clientId: idSchema.nullish(),
  plannedAt: instantSchema.nullish(),
  plannedHours: plannedHoursSchema,
  reportedEngineHours: fromText(z.int().min(0, "Моточасы не могут быть отрицательными")).nullish(),
  ...contactFields,
  /** Only an owner chooses: straight to work, or a draft. */
  start: z.boolean().optional(),
  machineDown: z.boolean().optional(),
  previewWarranty: z.boolean().optional(),
  repeatIntakeId: idSchema.optional(),
  repeatWarrantySourceId: idSchema.optional(),
  repeatRepairSourceId: idSchema.optional(),
  workTypeIds: z
    .array(idSchema)
    .max(20)
    .transform((ids) => [...new Set(ids)])
    .optional(),
});
export type CreateRequestInput = z.infer<typeof createRequestSchema>;

/**
 * The priority must be replaced before partial() runs, which then makes it optional like the other
 * fields. An empty body parses to an empty object.
 */
export const updateRequestSchema = createRequestSchema
  .omit({
    machineDown: true,
    previewWarranty: true,
    repeatIntakeId: true,
    repeatWarrantySourceId: true,
    repeatRepairSourceId: true,
  })
  // A default would reset the priority with every change of something else.
  .extend({ priority: z.enum(PRIORITIES) })
  .partial();

/**
 * The key previousVersion must be sent even when it is null; leaving it out is refused.
 */
const visitWindow = z
  .object({
    startsAt: checkedInstant,
    endsAt: checkedInstant,
    /** The version of the visit that the window replaces. */
    previousVersion: checkedInstant.nullable(),
  })
  .refine(({ startsAt, endsAt }) => {
    const minutes = (Date.parse(endsAt) - Date.parse(startsAt)) / 60_000;
    // Both limits are included: 10:00 to 10:15 passes, while 10:15:30 gives 15.5 and fails. An end
    // before the start gives a negative number and fails too.
    return Number.isInteger(minutes) && minutes >= 15 && minutes <= 24 * 60;
  }, "Выберите окно выезда продолжительностью от 15 минут до 24 часов");

export const assignSchema = z.object({
  engineerId: idSchema,
  plannedAt: instantSchema.nullish(),
  handoverNote: z.string().trim().max(HANDOVER_NOTE_MAX).optional(),
  visitWindow: visitWindow.optional(),
});
export type AssignPayload = z.infer<typeof assignSchema>;

export const cancelSchema = z.object({ cancelReason: reasonSchema });
export const returnSchema = z.object({ returnReason: reasonSchema });
export const declineSchema = z.object({ declineReason: reasonSchema });
