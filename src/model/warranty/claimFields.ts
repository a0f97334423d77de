import { z } from "zod";
import { clearableText, fromText } from "../server/bodyFields";
import { isRealDay } from "../time/days";

// The field forms that the bodies of claims share.

export const NO_NUMBER = "Больше нуля";

export const letterDay = z
  .string("Дата в формате 2026-10-03")
  .regex(/^\d{4}-\d{2}-\d{2}$/, { error: "Дата в формате 2026-10-03", abort: true })
  .refine(isRealDay, "Нет такой даты");

/** A text that may be left out. */
export const marking = (max: number) =>
  clearableText(max, `Не больше ${max} знаков`).nullable().default(null);

export const named = (max: number, missing?: string) => z.string(missing).trim().min(1, missing).max(max);

export const positive = (max: number, message: string) =>
  fromText(z.number().positive(message).max(max)).nullable().default(null);

/** Grounds, explanations and conclusions on a unit. */
export const unitText = z.string().trim().min(5).max(1500);

export const hundredths = (max: number) => z.number().positive().max(max).multipleOf(0.01);
