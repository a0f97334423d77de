import type { VISIT_RISK_LABELS } from "@/model/fleet/fleetCodes";
import type { VISIT_REPLY_LABELS } from "@/model/requests/followUpRules";
import { codes } from "@/model/text/codes";

export const FLEET_CALENDAR_KIND_LABELS = codes({
  REPAIR: "Ремонт",
  MAINTENANCE: "ТО",
  DELIVERY: "Поставка",
  WARRANTY: "Гарантийные работы",
}).labels;
type Kind = keyof typeof FLEET_CALENDAR_KIND_LABELS;

/** A week of a fleet's works. Days are YYYY-MM-DD. */
export interface FleetCalendarWeek {
  /** Its first day. */
  start: string;
  /** Null: machines without a branch. */
  branches: (string | null)[];
  entries: FleetCalendarEntry[];
  visits?: FleetCalendarVisit[];
  /** Over all pages of the queue. */
  unscheduledCount?: number;
  /** One page of the jobs without a date. */
  unscheduled?: FleetUnscheduledJob[];
  deliveryRisks?: FleetDeliveryRisk[];
}

export interface FleetCalendarEntry {
  /** Of a delivery: its price request's. */
  id: string;
  date: string;
  time: string;
  kind: Kind;
  equipment: string;
  number: string;
  branchName: string | null;
  waitingForParts: boolean;
  requestId: string;
  /** The entry is about this machine rather than a request. */
  fleetEquipmentId?: string;
}

export interface FleetCalendarVisit {
  id?: string;
  requestId: string;
  number: string;
  equipment: string;
  date: string;
  startsAt: string;
  endsAt: string;
  /** Of a follow-up visit. */
  followUpPurpose?: string;
  followUpReply?: keyof typeof VISIT_REPLY_LABELS;
  permitWarnings: string[];
  risk?: {
    status: keyof typeof VISIT_RISK_LABELS;
    note: string;
    obstacle?: { reported: boolean; assignee: string; dueAt: string };
  };
}

export interface FleetUnscheduledJob {
  requestId: string;
  kind: Kind;
  equipment: string;
  number: string;
  branchName: string | null;
  /** The machine stands, and its parts have arrived. */
  partsReady: boolean;
  canPlan: boolean;
  equipmentId: string;
  /** The request's version. */
  updatedAt: string;
}

/** A delivery that comes later than the repair it is for. */
export interface FleetDeliveryRisk {
  quoteId: string;
  quoteNumber: string;
  requestId: string;
  requestNumber: string;
  plannedOn: string;
  expectedOn: string;
  parts: string[];
}
