import type { z } from "zod";

/** For tests: what a format makes of a value, or what it refuses, in its order, as "field: message". */
export function outcome(format: z.ZodType, value: unknown): unknown {
  const { data, error } = format.safeParse(value);
  return error ? error.issues.map(({ path, message }) => `${path.join(".")}: ${message}`) : data;
}
