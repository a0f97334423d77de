/*
 * Defines the body with which an engineer completes a request, including the parts used. Parsing
 * trims texts, reads numbers that may arrive as text and fills defaults, so the input types
 * exported here differ from the parsed result.
 */
import { z } from "zod";
import { clearableText, fromText, idSchema } from "../server/bodyFields";
import { uuid } from "../server/fields";
import { LIMITS } from "../server/limits";
import { failureClaimSchema } from "./claims";
import { controlResultsSchema } from "./controlSteps";
import { FAILURE_CAUSES } from "./failures";
import { reportBasisSchema } from "./reportBasis";
import { customerSignatureSchema } from "./signatures";

export const NO_PART_NAME = "Укажите наименование";
export const NO_QUANTITY = "Количество должно быть больше нуля";
/**
 * Built from the same limit that the schema checks, so message and rule change together.
 */
export const TOO_MANY_HOURS = `Не более ${LIMITS.MAX_ENGINEER_HOURS} часов на один выезд`;

/** A part used on the job. */
export const partSchema = z.object({
  /** The planned part that this line takes up. */
  plannedPartId: idSchema.optional(),
  name: z.string().trim().min(1, NO_PART_NAME).max(200),
  article: z.string().trim().max(100).nullish(),
  quantity: fromText(z.number().positive(NO_QUANTITY)),
  unit: z.string().trim().max(20).default("шт"),
  unitPrice: fromText(z.number().min(0, "Цена не может быть отрицательной")).nullish(),
  warehouseId: idSchema.nullish(),
  partId: idSchema.nullish(),
  lotId: idSchema.nullish(),
});
/**
 * The shape before parsing, where the unit may still be left out.
 */
export type PartInput = z.input<typeof partSchema>;

/**
 * Hours must be above zero and may equal the maximum. A missing failedUnit or failureCause becomes
 * null and missing parts become an empty list, but equipmentHoursAtWork has no default: null stays
 * null and a missing key stays missing.
 */
export const completeSchema = z.object({
  /** Sent with a completion that waited on the phone while the report may have changed. */
  reportBasis: reportBasisSchema.optional(),
  controlResults: controlResultsSchema.optional(),
  engineerReport: z
    .string()
    .trim()
    .min(
      LIMITS.MIN_ENGINEER_REPORT_LENGTH,
      `Опишите выполненные работы, не менее ${LIMITS.MIN_ENGINEER_REPORT_LENGTH} символов`,
    ),
  engineerHours: fromText(
    z.number().positive("Укажите затраченное время").max(LIMITS.MAX_ENGINEER_HOURS, TOO_MANY_HOURS),
  ),
  equipmentHoursAtWork: fromText(z.int().min(0)).nullish(),
  parts: z.array(partSchema).max(50).default([]),
  claim: failureClaimSchema.optional(),
  failedUnit: clearableText(200, "Не больше 200 знаков").nullable().default(null),
  failureCause: z.enum(FAILURE_CAUSES).nullable().default(null),
  customerSignature: customerSignatureSchema.optional(),
  workTypeIds: z.array(uuid).max(20).optional(),
});
/**
 * For senders, who may omit the fields that have defaults.
 */
export type CompletePayload = z.input<typeof completeSchema>;
