/*
 * Turns a loosely filled draft into a tolerance or null: both bounds are read as numbers first,
 * then the schema checks the unit and their order.
 */
import { z } from "zod";
import { measurementNumber, type Tolerance, type ToleranceDraft } from "./tolerances";

export const toleranceSchema = z
  .object({ unit: z.string().trim().min(1).max(20), min: z.number(), max: z.number() })
  .refine(({ min, max }) => min <= max, { path: ["min"], error: "Нижняя граница выше верхней" });

/** Null unless the unit and both bounds are there and in order. */
export function readTolerance(draft: Partial<ToleranceDraft> | null | undefined): Tolerance | null {
  const min = measurementNumber(draft?.min);
  const max = measurementNumber(draft?.max);
  if (min === null || max === null) return null;
  // Equal bounds pass, while a missing or blank unit gives null.
  return toleranceSchema.safeParse({ unit: draft?.unit, min, max }).data ?? null;
}
