/*
 * Validates the bodies that save and change an agreement, send a request to a contractor, and
 * record an outside contractor's steps and completion. Saving and changing share most field rules;
 * saving also fills in defaults and checks fields against each other, while a change yields only
 * what was sent. Blank texts become null in `blankable` before the field's own rule sees them.
 */
import { z } from "zod";
import { round2 } from "../money/rounding";
import {
  clearablePhone,
  clearableText,
  fromText,
  idSchema,
  instantSchema,
  maxSymbols,
} from "../server/bodyFields";
import { uuid } from "../server/fields";
import { AGREEMENT_LIMITS } from "./agreements";

/** A blank text clears the field, whatever its type; left out, the field stays as it is. */
function blankable<S extends z.ZodType>(field: S) {
  const orBlank = z.preprocess<unknown, z.ZodNullable<S>, z.input<S> | "" | null>(
    (value: unknown) => (typeof value === "string" && value.trim() === "" ? null : value),
    field.nullable(),
  );
  // Optional goes on the outside, so that undefined passes as left out and isn't mixed up with
  // null.
  return orBlank.optional();
}

const { MAX_LABOR_RATE, MAX_RESPONSE_HOURS, MAX_REPAIR_HOURS, MAX_BUDGET } = AGREEMENT_LIMITS;

const day = z.iso.date("Дата в формате ГГГГ-ММ-ДД");
/**
 * Text must be plain digits with at most two decimals, so "1e3" and "0.001" are refused although
 * `Number` could read them. Rounding comes after the limits.
 */
const budget = z
  .union([
    z.number(),
    z
      .string()
      .trim()
      .regex(/^\d+(\.\d{1,2})?$/)
      .transform(Number),
  ])
  .pipe(z.number().min(0).max(MAX_BUDGET).transform(round2));
const tag = z.string().trim().min(1).max(100);

const fields = {
  externalName: blankable(clearableText(200, maxSymbols(200))),
  externalPhone: blankable(clearablePhone(30, maxSymbols(30))),
  number: blankable(clearableText(100, maxSymbols(100))),
  signedAt: blankable(day),
  validUntil: blankable(day),
  budgetLimit: blankable(budget),
  note: blankable(clearableText(1000, maxSymbols(1000))),
};
const repairHours = blankable(fromText(z.int().min(1).max(MAX_REPAIR_HOURS)));
/**
 * The lists carry no default here, as the update shares them: an empty default would turn a list
 * left out into a change.
 */
const brands = z.array(tag).max(50);
const siteIds = z.array(uuid).max(200);

/** An agreement as the web cabinet saves it. */
export const agreementSchema = z
  .object({
    /** None for a contractor outside the platform, who is known by name and phone. */
    contractorCompanyId: blankable(uuid),
    ...fields,
    laborRate: blankable(fromText(z.number("Ставка — числом").min(0).max(MAX_LABOR_RATE))),
    responseHours: blankable(
      fromText(
        z
          .number("Часы — числом")
          .refine(Number.isInteger, "Целое число часов")
          .min(1, "Не меньше часа")
          .max(MAX_RESPONSE_HOURS),
      ),
    ),
    repairHours,
    brands: brands.default([]),
    siteIds: siteIds.default([]),
    isActive: z.boolean().default(true),
  })
  .superRefine(({ contractorCompanyId, externalName, externalPhone, signedAt, validUntil }, context) => {
    const refuse = (field: string, message: string) =>
      context.addIssue({ code: "custom", path: [field], message });
    // Null and undefined both mean an outside contractor. The phone is measured by its digits
    // alone: "900 555-02" has eight and is refused.
    if (!contractorCompanyId) {
      if (!externalName) refuse("externalName", "Назовите подрядчика");
      if ((externalPhone ?? "").replace(/\D/g, "").length < 10) {
        refuse("externalPhone", "Телефон — не меньше 10 цифр");
      }
    }
    // ISO days sort as text in order of time; the same day for both is allowed.
    if (signedAt && validUntil && validUntil < signedAt) {
      refuse("validUntil", "Действует до — не раньше подписания");
    }
  });

/** What is left out stays as it is, and null clears it. */
export const updateAgreementSchema = z
  .object({
    ...fields,
    laborRate: blankable(fromText(z.number().min(0).max(MAX_LABOR_RATE))),
    responseHours: blankable(fromText(z.int().min(1).max(MAX_RESPONSE_HOURS))),
    repairHours,
    brands,
    siteIds,
    isActive: z.boolean(),
  })
  .partial();
export type AgreementUpdate = z.infer<typeof updateAgreementSchema>;

export const sendToContractorSchema = z.object({
  requestId: idSchema,
  wantedStartAt: instantSchema.optional(),
});

export const assignExternalSchema = z.object({
  agreementId: z.uuid("Выберите подрядчика"),
  plannedAt: instantSchema.optional(),
});

/** Phones may run a little ahead of the server. */
const CLOCK_MS = 5 * 60_000;

/**
 * `abort` ends the checks at an unreadable time. Without it `Date.parse` would give NaN, which
 * fails the next comparison too and adds a second message.
 */
export const externalStepSchema = z.object({
  step: z.enum(["ACCEPT", "ARRIVE"]),
  at: z
    .string()
    .refine((text) => instantSchema.safeParse(text).success, {
      error: "Дата и время в формате ISO",
      abort: true,
    })
    .refine((text) => Date.parse(text) <= Date.now() + CLOCK_MS, "Не позже текущего момента")
    .optional(),
});

/**
 * The price may come as text and is rounded after its limits are checked; the hours must already
 * be a whole number.
 */
export const externalCompleteSchema = z.object({
  engineerReport: z.string().trim().min(10, "Что сделал подрядчик — не меньше 10 символов").max(5000),
  price: fromText(
    z.number("Сумма — числом").positive("Сумма по акту — больше нуля").max(100_000_000),
  ).transform(round2),
  equipmentHoursAtWork: z.int().min(0).optional(),
});
