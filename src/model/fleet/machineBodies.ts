import { z } from "zod";
import { clearableText, fromText } from "../server/bodyFields";
import { checkedInstant, typeErrors, uuid } from "../server/fields";
import { ENDS_TOO_EARLY, endsLater } from "./timeSpans";

// What is sent about a fleet's machine: who drives it, where it works, its meter, and its substitute.

export const equipmentOperatorSchema = z.object({ userId: z.uuid("Выберите оператора") });

/** A dispatcher's mark of the site; null takes it away. */
export const equipmentLocationSchema = z.object({ siteId: z.uuid("Выберите объект").nullable() });

/** The machine's move to another branch, or to none. */
export const equipmentBranchTransferSchema = z.object({
  branchName: clearableText(120).nullable(),
  effectiveAt: checkedInstant,
});

const MAX_READING = 1_000_000;

export const operatorHoursSchema = z.object({
  engineHours: fromText(
    z
      .number(typeErrors({ required: "Введите число", invalid: "Введите число" }))
      .int("Целое число")
      .min(0)
      .max(MAX_READING),
  ),
});

/** A machine that works in place of one that stands. */
export const fleetSubstitutionSchema = z
  .object({ equipmentId: uuid, siteId: uuid, startsAt: checkedInstant, endsAt: checkedInstant })
  .refine(endsLater, { path: ["endsAt"], message: ENDS_TOO_EARLY });
export type FleetSubstitutionInput = z.input<typeof fleetSubstitutionSchema>;

/** Its operator receives or returns it. The form also carries a photo of its condition. */
export const fleetSubstitutionEventSchema = z.object({
  phase: z.enum(["RECEIVE", "RETURN"]),
  engineHours: z
    .union([z.string().trim().min(1), z.number()])
    .transform(Number)
    .pipe(z.int().min(0).max(MAX_READING)),
  condition: z.string().trim().min(3).max(500),
});
export type FleetSubstitutionEvent = z.infer<typeof fleetSubstitutionEventSchema>;
