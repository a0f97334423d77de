/*
 * Describes the body that creates a site and derives from it both the body that changes one and
 * the type that the server returns, so a field added to the first reaches all three.
 */
import { z } from "zod";
import { clearableText, contactFields, fromText, idSchema, maxSymbols } from "../server/bodyFields";
import { typeErrors } from "../server/fields";
import { permitTitlesSchema } from "../staff/permits";

export const createSiteSchema = z.object({
  requiredPermits: permitTitlesSchema.optional(),
  name: z.string().trim().min(1, "Укажите наименование объекта").max(200),
  address: z.string().trim().max(500).nullish(),
  ...contactFields,
  clientId: idSchema.nullish(),
  passRequired: z.boolean().optional(),
  /** Days that it takes to get a pass. */
  passLeadDays: fromText(
    z
      .number(typeErrors({ invalid: "Введите число дней" }))
      .int("Целое число дней")
      .min(0, "Не меньше нуля")
      .max(30, "Не больше 30 дней"),
  ).optional(),
  /** Who issues passes. */
  passContact: clearableText(300, maxSymbols(300)).nullish(),
});

/**
 * Every field may be left out here, even the name, but one that is sent keeps its limits.
 */
export const updateSiteSchema = createSiteSchema.extend({ isActive: z.boolean() }).partial();

/** The site as the server returns it. */
export type Site = Required<z.infer<typeof createSiteSchema>> & { id: string; isActive: boolean };
