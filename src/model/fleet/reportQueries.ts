/*
 * Validates the queries of two fleet reports, which share one limit on the period.
 */
import { z } from "zod";
import { day, uuid } from "../server/fields";
import { daysBetweenIso } from "../time/daySpans";

const period = z.object({ from: day, to: day });

function isShort({ from, to }: z.infer<typeof period>): boolean {
  const days = daysBetweenIso(from, to);
  // Zero is a single day; 92 days apart is 93 with both ends counted. A reversed period is
  // negative and refused.
  return days >= 0 && days <= 92;
}
const tooLong = { path: ["to"], message: "Выберите период не длиннее 93 дней" };

export const repairQualityQuerySchema = period
  .extend({
    performer: z
      .string()
      .regex(/^(ENGINEER|COMPANY|AGREEMENT):[\da-f-]{36}$/i)
      .optional(),
  })
  .refine(isShort, tooLong);

export const fleetReliabilityQuerySchema = period
  /** None: the whole fleet. */
  .extend({ equipmentId: uuid.optional() })
  .refine(isShort, tooLong);
