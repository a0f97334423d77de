import { z } from "zod";

/** What an operator answered when he checked a machine after its repair. */
export const storedRepairCheckSchema = z.array(
  z.strictObject({ id: z.string(), label: z.string(), passed: z.boolean() }),
);
export type StoredRepairCheck = z.infer<typeof storedRepairCheckSchema>;
