import type { FleetHandoverSnapshot } from "@/model/fleet/dispatchBodies";
import type { FleetAttentionKind } from "@/model/fleet/fleetCodes";

interface Dispatcher {
  id: string;
  fullName: string;
}

/** The shifts handed over in one branch. */
export interface FleetHandoverList {
  /** Null, here and among the branches: machines without one. */
  branchName: string | null;
  branches: (string | null)[];
  /** Who may take over a shift of this branch. */
  recipients: Dispatcher[];
  items: FleetHandoverItem[];
}

export interface FleetHandoverItem {
  id: string;
  /** Null once the user was deleted; so is `recipient`. */
  sender: string | null;
  recipient: string | null;
  createdAt: string;
  /** Null while the recipient has not confirmed. */
  acknowledgedAt: string | null;
  ackDueAt: string | null;
  note: string;
  /** The events as they stood then. */
  snapshot: FleetHandoverSnapshot;
  canAcknowledge: boolean;
}

export interface FleetHandoverDetail extends FleetHandoverItem {
  branchName: string | null;
  recipientChanges: { id: string; at: string; previous: string | null; next: string | null }[];
  replacementCandidates: Dispatcher[];
  newOverdue: (HandoverEvent & { dueAt: string })[];
  closedDowntime: (HandoverEvent & { endedAt: string })[];
  reassigned: (HandoverEvent & { previousAssignee: string | null; assignee: string | null })[];
}

/** An event that was handed over, or has changed since. */
export interface HandoverEvent {
  kind: FleetAttentionKind;
  sourceId: string;
  requestId: string | null;
  equipmentId: string;
  /** Of the request or the machine. */
  number: string;
}
