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

export const catalogDedupKindSchema = z.enum(["clients", "equipment"]);
export type CatalogKind = z.infer<typeof catalogDedupKindSchema>;

/** Another card that may stand for the same client or machine. */
export interface CatalogDuplicateCandidate extends CatalogDuplicateMatch {
  /** The numbers that tie it to the card. */
  identifiers: string[];
}

/** What a merge would do. */
export interface CatalogMergePreview {
  /** Stays. */
  target: CatalogDuplicateMatch;
  /** Goes to the archive. */
  source: CatalogDuplicateMatch;
  moves: { label: string; count: number; examples?: string[] }[];
  /** Why it can't be done. */
  blockers: string[];
  previewToken: string;
}

export const catalogDedupInputSchema = z.object({ sourceId: z.uuid() });
export const catalogDedupMergeSchema = catalogDedupInputSchema.extend({
  previewToken: z.string().regex(/^[a-f0-9]{64}$/),
});
