import type { RequestType } from "../requests/requestCodes";

/** The kinds of work that a repair from before can have. */
export const PAST_REPAIR_TYPES = [
  "REPAIR",
  "MAINTENANCE",
  "WARRANTY",
  "BREAKDOWN",
] as const satisfies readonly RequestType[];
