import { formatNumber } from "./numbers";

const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i;

interface Reading<Empty> {
  /** What the number has to look like, with a point, where less than any number will do. */
  form?: RegExp;
  /** What a blank text means. */
  empty?: Empty;
}

/**
 * Reads a typed number with a point or a comma, in groups or not, as in "1 500,5": null when the text is blank, undefined
 * when it can't be read.
 */
export function readNumber<Empty = null>(
  text: string,
  { form = DECIMAL, empty = null as Empty }: Reading<Empty> = {},
): number | Empty | undefined {
  const typed = text.replace(/\s/g, "").replace(",", ".");
  if (typed === "") return empty;
  const value = form.test(typed) ? Number(typed) : Number.NaN;
  return Number.isFinite(value) ? value : undefined;
}

export interface NumberLimits {
  /** Nothing at all won't do. */
  positive?: boolean;
  whole?: boolean;
  /** No more than two decimals. */
  hundredths?: boolean;
  most?: number;
}

/** The limit that all others bring along. */
export const NOT_BELOW_ZERO: NumberLimits = {};

/** What stands under a field whose text is no number, or one that does not fit. With limits, none is below zero. */
export function numberError(text = "", limits?: NumberLimits): string | undefined {
  const value = readNumber(text);
  if (value === undefined) return "Введите число";
  if (value === null || !limits) return undefined;
  const { positive, whole, hundredths, most = Number.POSITIVE_INFINITY } = limits;
  if (positive && value <= 0) return "Больше нуля";
  if (value < 0) return "Не меньше нуля";
  if (whole && !Number.isInteger(value)) return "Целое число";
  if (hundredths && Number(value.toFixed(2)) !== value) return "До двух знаков после запятой";
  return value > most ? `Не больше ${formatNumber(most)}` : undefined;
}

/** The typed number, or null where blank and unreadable come to the same. */
export const parseDecimal = (text: string): number | null => readNumber(text) ?? null;

/** A number as users type it, so that `readNumber` reads it back: 2.5 is "2,5". */
export const withComma = (value: number): string => String(value).replace(".", ",");
