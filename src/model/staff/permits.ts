import { z } from "zod";
import type { CodeOf } from "../text/codes";

/** The categories of a machine operator's licence. */
export const PERMIT_CATEGORIES = ["A", "B", "C", "D", "E", "F"] as const;
export type PermitCategory = CodeOf<typeof PERMIT_CATEGORIES>;

/** The permits that a site or a kind of work requires. */
export const permitTitlesSchema = z.array(z.string().trim().min(1).max(100)).max(12);
