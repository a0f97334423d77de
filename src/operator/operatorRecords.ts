import type { RepairCheckStep } from "@/fleet/repairChecks";
import type { RequestStatus } from "@/model/requests/requestCodes";

/** One of the machines that the signed-in operator drives. */
export interface OperatorMachine {
  id: string;
  inventoryNumber: string;
  manufacturer: string;
  model: string;
  kind: string;
  engineHours: number;
  /** When they were read last. */
  hoursAt: string | null;
  /** The one that runs, with the calendar days that it has lasted. */
  downtime: { id: string; days: number } | null;
  repair: {
    requestId: string;
    number: string;
    status: RequestStatus;
    /** Who repairs; nobody was chosen yet while it is missing. */
    who: string | null;
    plannedAt: string | null;
  } | null;
  /** The operator's report that no dispatcher has handled yet. */
  pendingReport: { createdAt: string } | null;
  /** What is wrong with his permit for this machine, without a full stop. */
  permit: string | null;
  documents: { expired: number; soon: number };
  repairCheck: PendingRepairCheck | null;
  /** The inspection of the day on which this was read. */
  inspectedAt: string | null;
}

/** A repair that the operator has to confirm. */
export interface PendingRepairCheck {
  /** The one that the repair has ended. */
  downtimeId: string;
  /** Of the repair request. */
  number: string;
  dueAt?: string | null;
  checklist?: RepairCheckStep[];
  /** When the check is due, by day or by the engine hours. */
  target?: { available: boolean; scheduledFor?: string | null; targetHours?: number | null };
}

/** A breakdown report of the signed-in operator. */
export interface OperatorReportItem {
  id: string;
  createdAt: string;
  equipment: { inventoryNumber: string };
  description: string;
  status: "NEW" | "CONVERTED" | "DISMISSED";
  dismissReason: string | null;
  request: { id: string; number: string; status: RequestStatus } | null;
}

/** A machine that works in place of one that stands. */
export interface SubstitutionRow {
  id: string;
  /** What the operator has to confirm now. */
  action: "RECEIVE" | "RETURN" | null;
  equipment: string;
  /** The machine that stands. */
  original: string;
  site: string;
  startsAt: string;
  endsAt: string;
}
