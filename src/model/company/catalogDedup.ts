import { z } from "zod";

/** The numbers by which the server looks for a card that stands for the same client or machine. */
export const catalogDuplicateCheckSchema = z.discriminatedUnion("kind", [
  z.object({
    kind: z.literal("clients"),
    inn: z
      .string()
      .trim()
      .regex(/^(\d{10}|\d{12})$/),
  }),
  z.object({
    kind: z.literal("equipment"),
    serialNumber: z.string().trim().max(120),
    plateNumber: z.string().trim().max(20),
  }),
]);
export type CatalogDuplicateCheck = z.infer<typeof catalogDuplicateCheckSchema>;

/** An active card with the same number. */
export interface CatalogDuplicateMatch {
  id: string;
  name: string;
}
