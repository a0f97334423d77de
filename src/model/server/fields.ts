import { z } from "zod";
import { VAT_RATES } from "../money/money";

// The field forms that records and bodies share. Records are closed objects (`z.strictObject`) unless they
// say otherwise; bodies are open (`z.object`), which drops the keys they do not name.

interface TypeMessages {
  required?: string;
  invalid?: string;
}

/** A validator's own message for a value that is missing or of another type. */
export function typeErrors({ required, invalid }: TypeMessages) {
  return { error: (issue: { input?: unknown }) => (issue.input === undefined ? required : invalid) };
}

export const uuid = z.uuid();

/** Date, time with seconds and Z. Only the form is checked. */
export const instant = z.string().regex(/^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}(\.\d+)?Z$/, "дата ISO в UTC");

const TIME = /^([01]\d|2[0-3]):[0-5]\d(:[0-5]\d(\.\d+)?)?(Z|[+-]([01]\d|2[0-3]):[0-5]\d)$/;

function isDateTime(text: string): boolean {
  return text[10] === "T" && day.safeParse(text.slice(0, 10)).success && TIME.test(text.slice(11));
}

/** A real date and time with Z or a numeric offset; the seconds may be left out. */
export const instantWithOffset = z.string().refine(isDateTime);

/** A real date and time in UTC; the seconds may be left out. */
export const checkedInstant = z.string().refine((text) => text.endsWith("Z") && isDateTime(text));

/** A day YYYY-MM-DD of which only the form is checked. */
export const dayForm = z.string().regex(/^\d{4}-\d{2}-\d{2}$/);

/** A day YYYY-MM-DD that exists. */
export const day = z.iso.date();

export const money = z.number().nonnegative();

export const vatRate = z
  .number()
  .refine((rate) => VAT_RATES.some((known) => known === rate), "ставка НДС не из допустимых");

/** A list in which no two items have the same key. */
export function unique<S extends z.ZodType>(
  item: S,
  max: number,
  key: (item: z.output<S>) => string,
  message: string,
) {
  const isUnique = (items: z.output<S>[]) => new Set(items.map(key)).size === items.length;
  return z.array(item).max(max).refine(isUnique, message);
}

/** A user named in a record. */
export const userRefSchema = z.strictObject({ id: uuid, fullName: z.string() });
export type UserRef = z.infer<typeof userRefSchema>;
