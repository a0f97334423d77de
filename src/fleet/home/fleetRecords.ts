import type { REPAIR_CHECK_QUEUE_LABELS } from "@/model/fleet/fleetCodes";
import type { DowntimeCategory } from "@/model/operator/downtimes";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { FleetAttentionItem } from "../attentionRules";

/** The state of a fleet at this moment. Sums are roubles. */
export interface FleetOverview {
  total: number;
  working: number;
  down: number;
  downCostPerDay: number;
  estimatesPending: number;
  documents: { expired: number; soon: number };
  idle?: FleetIdleMachine[];
  stopped: FleetStoppedMachine[];
  attention?: FleetAttentionItem[];
  branches?: { branchName: string | null }[];
  pendingHandovers?: FleetPendingHandover[];
  repairCheckQueue?: RepairCheckQueueItem[];
}

/** It has an operator, but neither shifts nor a downtime. */
export interface FleetIdleMachine {
  id: string;
  inventoryNumber: string;
  /** Working days. */
  days: number;
}

/** A machine that stands or is under repair. */
export interface FleetStoppedMachine {
  id: string;
  inventoryNumber: string;
  model: string;
  /** None: it keeps working until the repair. */
  downtime: { days: number; category: DowntimeCategory; cost: number | null } | null;
  repair: { requestId: string; number: string; status: RequestStatus; who: string | null } | null;
  partsReady?: { requestId: string; number: string; canPlan: boolean }[];
  partsOrders?: FleetPartsOrder[];
}

export interface FleetPartsOrder {
  quoteId: string;
  quoteNumber: string;
  overdue: boolean;
  closedShort: boolean;
  expectedBy: string | null;
  /** The first day promised, when it has been moved. */
  originalExpectedBy: string | null;
  parts: { name: string; article: string }[];
}

/** A shift that was handed over and whose recipient has not confirmed it. */
export interface FleetPendingHandover {
  id: string;
  branchName: string | null;
  recipient: string | null;
  createdAt: string;
  ackDueAt: string | null;
}

/** A repaired machine that has to be looked at again. */
export interface RepairCheckQueueItem {
  id: string;
  status: keyof typeof REPAIR_CHECK_QUEUE_LABELS;
  equipment: string;
  equipmentId: string;
  branchName: string | null;
  operators: string[];
  dueAt: string | null;
  hours: { current: number; target: number } | null;
  request: { id: string; number: string };
}

export interface FleetBudget {
  /** YYYY-MM. */
  months: string[];
  /** One sum for each month. */
  totals: { all: number; maintenance: number[]; repairs: number[] };
}

export interface FleetReplacement {
  rows: {
    equipment: { id: string; inventoryNumber: string; model: string };
    perHour: number | null;
    /** Over half a year. */
    trendPercent: number | null;
    worst: boolean;
  }[];
}

export interface FleetDataReadiness {
  percent: number | null;
}
