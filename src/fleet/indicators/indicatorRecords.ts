import type { FLEET_DELAY_REASONS } from "@/model/fleet/fleetCodes";
import type { FleetDowntimeReason } from "./reportRules";

/** The figures of one month. Sums are roubles. */
export interface FleetMonthReport {
  /** The month is not over: its figures run up to today. */
  partial: boolean;
  /** The last day that the figures cover. */
  to: string;
  /** In percent. */
  readiness: { machines: number; average: number | null; today: number | null };
  downtime: { cost: number; days: number; reasons?: DowntimeReasonRow[] };
  costs: {
    /** Without VAT. */
    rentalIncome: number;
    service: number;
    /** Service and downtime for each engine hour. */
    ownershipPerHour: number | null;
  };
}

export interface DowntimeReasonRow {
  reason: FleetDowntimeReason;
  hours: number;
  rows: {
    id: string;
    hours: number;
    equipment: { id: string; inventoryNumber: string; model: string };
    request: { id: string; number: string } | null;
  }[];
}

/** How much the machines worked in shifts. */
export interface ShiftUtilization {
  daysInMonth: number;
  machines: { days: number; shifts: number; engineHours: number }[];
}

/** The hours of each operator. */
export interface ShiftTimesheet {
  rows: { total: number }[];
}

type DelayReason = (typeof FLEET_DELAY_REASONS.codes)[number];

interface DueChange {
  /** When the due time was moved. */
  at: string;
  from: string;
  to: string;
  /** The dispatcher's words. */
  reason: string;
}

/** What a step is about: a request, or a machine alone. */
export interface StepSubject {
  /** Names the request or the machine. */
  number: string;
  requestId?: string;
  equipmentId: string;
}

/** Why the steps of a branch were moved to a later time. */
export interface DeadlineShiftReasonGroup {
  branchName: string | null;
  category: DelayReason | null;
  entries: (DueChange & StepSubject & { id: string })[];
}

/** A step that was moved again and again. */
export interface DeadlineShiftRow extends StepSubject {
  id: string;
  branchName: string | null;
  changes: (DueChange & { reasonCategory: DelayReason | null })[];
  /** From the first due time to the final one; negative when the step ended earlier. */
  shiftHours: number;
}

export interface BranchComparisonReport {
  branches: BranchFigures[];
}

export interface BranchFigures {
  branchName: string | null;
  downtimeHours: number;
  maintenance: {
    requestId: string;
    number: string;
    onTime: boolean;
    completedAt: string | null;
    plannedAt: string;
  }[];
  completedOnTime: number;
  /** To the first answer to a warranty claim. */
  averageClaimHours: number | null;
  downtime: { equipmentId: string; label: string; hours: number }[];
  claims: { requestId: string; number: string; hours: number }[];
}
