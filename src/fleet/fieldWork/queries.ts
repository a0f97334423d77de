import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  PendingVisitReschedule,
  RejectedVisitReschedule,
  SiteReadiness,
  VisitReschedule,
} from "@/model/fleet/fieldVisits";
import type { FleetRepairWarranty } from "@/model/fleet/repairWarranty";

export interface Journey {
  departedAt: string;
  arrivedAt: string | null;
  expectedAt: string | null;
  delayReason: string | null;
}

export interface FieldVisit {
  startsAt: string;
  endsAt: string;
  /** Both sides agree to the window. */
  confirmedAt: string | null;
  /** Not agreed yet, and the dispatcher has the next word. */
  proposedByEngineer?: boolean;
  /** Changes with every answer about the window, the site, the obstacle and the group. */
  version: string;
}

/** One visit for several requests of the same engineer on the same site. */
export interface VisitGroup {
  id: string;
  requests: {
    id: string;
    number: string;
    title: string;
    /** What keeps its machine from being worked on. */
    blockReason: string | null;
  }[];
  canConfirm?: boolean;
  canReportBlock?: boolean;
  /** Of this request's machine. */
  blockReason: string | null;
}

/** What a machine's operator said, now attached to the request. */
export interface OperatorReport {
  id: string;
  name: string;
  createdAt: string;
  description: string;
  photos: { id: string; url: string }[];
}

/** What a fleet's repair on site needs, and what this user may do about it. */
export interface FleetFieldWork {
  /** Of the request, for its assignment. */
  requestVersion?: string;
  warranty: (FleetRepairWarranty & { editable?: boolean }) | null;
  journey: Journey | null;
  canUpdateJourney?: boolean;
  readiness: { label: string; state: string; detail: string }[];
  visit: FieldVisit | null;
  canPropose?: boolean;
  canConfirm?: boolean;
  canChooseBackup?: boolean;
  pendingReschedule: PendingVisitReschedule | null;
  rescheduleHistory?: VisitReschedule[];
  /** The latest last. */
  rescheduleRejections?: RejectedVisitReschedule[];
  siteReadiness: SiteReadiness | null;
  canCheckSite?: boolean;
  obstacleAssignees?: { id: string; fullName: string }[];
  canReportObstacle?: boolean;
  canGroupVisit?: boolean;
  visitGroup: VisitGroup | null;
  reports: OperatorReport[];
}

/** Of one request; what a fleet does about the visit is sent below it. */
export const fieldWorkPath = (requestId: string) => at("fleet", "field-work", requestId);

export const fleetFieldWork = (requestId: string) =>
  read<FleetFieldWork>(["fleet", "field-work", requestId], fieldWorkPath(requestId), {
    refetchInterval: 30_000,
  });

/** What an answer about a visit touches: the fleet's home, queues and reports show it too. */
export const TOUCHED_BY_FIELD_WORK = [["fleet"]] as const;
