import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { day, uuid } from "../server/fields";

// What a factory does about the claims that it gets: it checks batches of parts, and orders repairs.

/** The server names a batch by the hash of what its claims have in common. */
export const batchInvestigationKeySchema = z.string().regex(/^[0-9a-f]{64}$/);

const finding = z.string().trim().min(3).max(2000);

export const batchInvestigationSchema = z.discriminatedUnion("action", [
  z.object({ action: z.literal("ASSIGN"), assigneeId: uuid, dueOn: day }),
  z.object({ action: z.literal("FINISH"), cause: finding, decision: finding }),
]);

export const defectStatsQuerySchema = z.object({ months: fromText(z.int().min(1).max(36)).default(12) });

/** A request of the factory's own, made from a claim. */
export const claimServiceOrderCreateSchema = z.strictObject({
  equipmentId: uuid,
  siteId: uuid,
  description: z.string().trim().min(5, "Опишите необходимые работы").max(2000),
});

export const claimServiceOrderPublishSchema = z.strictObject({
  /** None for the whole exchange. */
  dealerId: uuid.nullable(),
  city: z.string().trim().min(2, "Укажите город").max(100),
  /** For how long offers are taken. */
  offersHours: z.int().min(1).max(336).default(24),
});
