type Json = null | string | number | boolean | Json[] | Fields;
export type Fields = { [field: string]: Json };
type Spoil = (value: Json) => Json | undefined;

/** What may be wrong with a field of an answer. */
export const WAYS: Record<string, Spoil> = {
  missing: () => undefined,
  null: () => null,
  "of another type": (value) => (typeof value === "string" ? 7 : "x"),
};

const isFields = (value: Json | undefined): value is Fields =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** One copy of a record for each of its fields, with that one spoilt. */
export function spoiltCopies(record: Fields, spoil: Spoil): Fields[] {
  return Object.entries(record).flatMap(([field, value]) => {
    const { [field]: _, ...others } = record;
    const spoilt = spoil(value);
    const below = isFields(value) ? spoiltCopies(value, spoil) : [];
    return [
      spoilt === undefined ? others : { ...others, [field]: spoilt },
      ...below.map((one) => ({ ...others, [field]: one })),
    ];
  });
}
