import { z } from "zod";
import ru from "zod/v4/locales/ru.js";
import { normalizePhone } from "../text/phones";
import { instantWithOffset } from "./fields";
import { LIMITS } from "./limits";

// Checks without a text of their own answer with the library's, and users read them.
z.config(ru());

// The field forms that the bodies and queries sent to the server share.

export const idSchema = z.uuid("Некорректный идентификатор");

export const instantSchema = instantWithOffset;

export const reasonSchema = z
  .string()
  .trim()
  .min(LIMITS.MIN_REASON_LENGTH, `Укажите причину, не менее ${LIMITS.MIN_REASON_LENGTH} символов`);

/** Forms and queries may send a number as text; an empty text is 0. Nothing else is converted. */
export function fromText<S extends z.ZodType<number, number>>(number: S) {
  return z.preprocess<unknown, S, number>(
    (value: unknown) => (typeof value === "string" ? Number(value) : value),
    number,
  );
}

/** A form carries its lists as text. */
export function fromJson(value: unknown): unknown {
  if (typeof value !== "string") return value;
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
}

export const maxSymbols = (max: number) => `Не более ${max} символов`;

/** Trimmed text that clears its field when nothing is left of it. */
export function clearableText(max: number, tooLong?: string) {
  return z
    .string()
    .trim()
    .max(max, tooLong)
    .transform((text) => text || null);
}

/** The same for a field that may be left out. */
export const optionalText = (max: number) => clearableText(max).nullable().default(null);

/** An emptied form field arrives as "" and clears the value, whatever the field's type. */
export function clearable<S extends z.ZodType>(field: S) {
  return z.preprocess<unknown, z.ZodNullable<S>, z.input<S> | "" | null>(
    (value: unknown) => (value === "" ? null : value),
    field.nullable(),
  );
}

/** A phone number in the platform's written form, or null. */
export function clearablePhone(max: number, tooLong?: string) {
  return clearableText(max, tooLong).transform((phone) => phone && normalizePhone(phone));
}

export function emailText(message: string) {
  return z.string().trim().toLowerCase().pipe(z.email(message));
}

export const contactFields = {
  contactName: clearableText(200, maxSymbols(200)).nullish(),
  contactPhone: clearablePhone(50, maxSymbols(50)).nullish(),
};

const maxDigits = (max: number) => `Не более ${max} цифр`;

/** A number of the requisites, typed in groups or not. Its digits are checked by the rules of requisites. */
export function digitsText(max: number) {
  return z
    .string()
    .overwrite((text) => text.replace(/\s/g, ""))
    .pipe(clearableText(max, maxDigits(max)));
}

/** The filter of a list query, which arrives as text. */
export const isActiveQuery = z.enum(["true", "false"]).transform((text) => text === "true");
