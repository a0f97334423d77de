import type { z } from "zod";
import type {
  CarriedVisitCheck,
  FollowUpPlannedPart,
  followUpHandoverSchema,
  VisitChange,
  VisitReply,
} from "./followUpBodies";

interface VisitPhoto {
  id: string;
  url: string;
  caption?: string;
}

/** A follow-up visit as its readers see it. */
export interface FollowUpVisit {
  id: string;
  requestId: string;
  /** The request's. */
  number: string;
  purpose: string;
  startsAt: string;
  endsAt?: string;
  engineer?: string;
  /** Until when the engineer has to answer. */
  replyDueAt?: string;
  /** Null while an answer is awaited, missing when none is expected. */
  reply?: VisitReply | null;
  /** Given to a user who may answer. */
  replyRevision?: number;
  report?: string | null;
  reportRevision?: number;
  cancelledAt?: string | null;
  changes?: VisitChange[];
  handover?: z.infer<typeof followUpHandoverSchema> & { photos: VisitPhoto[] };
  plannedParts?: FollowUpPlannedPart[];
  /** Parts are issued for this visit alone. */
  hasVisitStock: boolean;
  canReport: boolean;
  /** Given to a user who may change the visit. */
  edit?: { revision: number; engineerId: string };
  needsReplacement: boolean;
}

/** A row of the request's reserve that may be planned for a visit. */
export interface VisitPartOption extends Omit<FollowUpPlannedPart, "quantity"> {
  available: number;
  plannedElsewhere: number;
}

export interface FollowUpVisitBoard {
  /** The user may plan visits. */
  editable: boolean;
  engineers: { id: string; name: string }[];
  visits: FollowUpVisit[];
  /** What earlier visits have left open. */
  openChecks?: CarriedVisitCheck[];
  photoOptions?: VisitPhoto[];
  partOptions?: VisitPartOption[];
}

export interface FollowUpWindow {
  startsAt: string;
  endsAt: string;
}

/** An engineer who could go instead. */
export interface FollowUpReplacement extends FollowUpWindow {
  engineerId: string;
  engineer: string;
  /** He is free in the visit's own window. */
  keepsWindow: boolean;
}

export interface OverdueVisitReply {
  /** The visit's. */
  id: string;
  requestId: string;
  number: string;
  /** The machine. */
  equipment: string;
  /** Of a fleet. */
  branch: string | null;
  replyDueAt: string;
}
