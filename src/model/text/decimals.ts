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

/** What stands under a field whose text is no number. */
export const numberError = (text = ""): string | undefined =>
  readNumber(text) === undefined ? "Введите число" : undefined;

/** The typed number, or null where blank and unreadable come to the same. */
export const parseDecimal = (text: string): number | null => readNumber(text) ?? null;

/** A number as users type it, so that `readNumber` reads it back: 2.5 is "2,5". */
export const withComma = (value: number): string => String(value).replace(".", ",");
