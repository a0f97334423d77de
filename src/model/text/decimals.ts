const DECIMAL = /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i;

/** Reads a typed number with a point or a comma; null when it is empty or can't be read. */
export function parseDecimal(text: string): number | null {
  const typed = text.trim().replace(",", ".");
  const value = DECIMAL.test(typed) ? Number(typed) : Number.NaN;
  return Number.isFinite(value) ? value : null;
}

/** A number as users type it, so that `parseDecimal` reads it back: 2.5 is "2,5". */
export const withComma = (value: number): string => String(value).replace(".", ",");
