import { z } from "zod";
import { fromText } from "../server/bodyFields";
import { day } from "../server/fields";

/** How a company worked before it came to the platform. */
export const pilotBaselineSchema = z.object({
  requestsPerMonth: fromText(z.int().min(1).max(100_000)).nullish(),
  /** From a request's creation to its assignment. */
  hoursToAssign: fromText(z.number().positive().max(10_000)).nullish(),
  hoursToClose: fromText(z.number().positive().max(100_000)).nullish(),
  onTimePercent: fromText(z.number().min(0).max(100)).nullish(),
  measuredAt: day.nullish(),
  /** From a journal of requests, or by hand. */
  method: z.enum(["journal", "manual"]).nullish(),
  /** The requests that the figures rest on. */
  sampleSize: fromText(z.int().min(1).max(100_000)).nullish(),
});
export type PilotBaseline = z.infer<typeof pilotBaselineSchema>;
