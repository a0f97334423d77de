import type { z } from "zod";
import type {
  storedWarrantyConclusionHistorySchema,
  storedWarrantyConclusionSchema,
  storedWarrantyFileReviewSchema,
  storedWarrantyResponseSchema,
  storedWarrantyWorkPlanSchema,
  warrantyWindowSchema,
} from "./repeatBodies";

// A repair that did not hold, as each side reads it. Days are YYYY-MM-DD.

export interface WarrantyMaterialFile {
  id: string;
  name: string;
  mimeType: string;
  createdAt: string;
  /** The returned file that it replaces. */
  replacesId?: string | null;
  /** Missing until the service has looked at it. */
  review?: z.infer<typeof storedWarrantyFileReviewSchema> | null;
}

type WarrantyResponse = z.infer<typeof storedWarrantyResponseSchema>;
export type WarrantyConclusion = z.infer<typeof storedWarrantyConclusionSchema>;
export type WarrantyConclusionEntry = z.infer<typeof storedWarrantyConclusionHistorySchema>[number];
export type WarrantyWindow = z.infer<typeof warrantyWindowSchema>;
export type WarrantyWorkPlan = z.infer<typeof storedWarrantyWorkPlanSchema> & { assigneeName?: string };

/** Whose step it is, and since when. */
export interface WarrantyDeadline {
  nextActor: "SERVICE" | "CUSTOMER";
  waitingDays: number;
  overdue: boolean;
}

/** What is done under warranty and what under an estimate of its own. */
export interface RepeatDecision {
  coveredWork: string;
  paidWork: string;
  reason: string;
}

/** What both sides see of a case. Its id is that of the customer's repeat request. */
export interface WarrantyCase {
  /** Goes back with each change of the case. */
  version: string;
  response: WarrantyResponse | null;
  conclusion: WarrantyConclusion | null;
  conclusionHistory: WarrantyConclusionEntry[];
  materials: WarrantyMaterialFile[];
  workPlan: WarrantyWorkPlan | null;
  /** Fixed by the customer, who alone is told. */
  decision?: RepeatDecision | null;
}

/** A case in the inbox of the service that did the first repair. */
export interface WarrantyInboxItem extends WarrantyCase {
  id: string;
  number: string;
  title: string;
  deadline: WarrantyDeadline;
}

/** A case on the customer's request. */
export interface RepeatWarrantyCase extends WarrantyCase {
  /** The first repair. Missing when the request repeats none. */
  original?: {
    /** Missing when the user can't open it. */
    id: string | null;
    number: string;
    laborUntil: string | null;
    partsUntil: string | null;
    act: boolean;
  };
  repeatDefect: boolean;
  /** The service of the first repair has the case. */
  routed: boolean;
  deadline: WarrantyDeadline | null;
  decision: RepeatDecision | null;
  canAnswerConclusion: boolean;
  canProvideMaterials: boolean;
  canEdit: boolean;
}
