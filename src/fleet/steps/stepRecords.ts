import type {
  FLEET_DELAY_REASONS,
  FLEET_TASK_HISTORY_LABELS,
  FleetAttentionKind,
} from "@/model/fleet/fleetCodes";

/** The next step of an event, as the one who has to do it sees it. */
export interface FleetMyTask {
  kind: FleetAttentionKind;
  /** With the kind it names the event. */
  sourceId: string;
  requestId?: string;
  equipmentId: string;
  /** Of the request or the machine. */
  number: string;
  branchName: string | null;
  dueAt: string;
  overdue: boolean;
}

/** What happened to the next steps of a request or a machine. */
export interface FleetTaskHistoryEntry {
  id: string;
  action: keyof typeof FLEET_TASK_HISTORY_LABELS;
  kind: FleetAttentionKind;
  at: string;
  /** None: the platform itself. */
  actorName: string | null;
  assigneeName: string | null;
  previousAssigneeName: string | null;
  dueAt: string;
  previousDueAt: string | null;
  reasonCategory: keyof typeof FLEET_DELAY_REASONS.labels | null;
  reason: string | null;
}
