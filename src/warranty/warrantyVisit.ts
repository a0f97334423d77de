import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ClaimStatus } from "@/model/warranty/claimCodes";
import type { WarrantyVisitMove, WarrantyVisitReport } from "@/model/warranty/visitBodies";
import type { WARRANTY_VISIT_STAGE_LABELS } from "@/model/warranty/visitCodes";

type Decision = "APPROVE" | "DECLINE";

/** What the reading company may do now. */
type Right =
  | "canAnswer"
  | "canGrantCrew"
  | "canDecideClaim"
  | "canCreateCrew"
  | "canAnswerMove"
  | "canWithdraw"
  | "canRequestCrew"
  | "canMove"
  | "canReviewReport"
  | "canReturnReport";

/** A visit under the maker's warranty, on which the service, the fleet and the factory agree. */
export interface WarrantyVisit extends Readonly<Record<Right, boolean>> {
  /** The service's request. The visit has no other identity. */
  requestId: string;
  requestNumber: string;
  claimId: string | null;
  machine: string;
  fleet: string;
  service: string;
  work: string;
  startsAt: string;
  /** Where the visit stands, in the server's words. */
  progress: string;
  version: string;
  awaiting: readonly (keyof typeof WARRANTY_VISIT_STAGE_LABELS)[];
  responseDueAt: string | null;
  overdue: boolean;
  fleetDecision: Decision | null;
  fleetNote: string | null;
  factoryDecision: Decision | null;
  factoryNote: string | null;
  /** None while the claim has not been sent to the factory. */
  claimStatus: ClaimStatus | null;
  withdrawnAt: string | null;
  previousAttempts: readonly { startsAt: string; withdrawnAt: string; work: string }[];
  crewRequested: boolean;
  /** By both the fleet and the factory. */
  crewAllowed: boolean;
  fleetCrewAllowed: boolean;
  factoryCrewAllowed: boolean;
  /** The request made for a crew from outside the company. */
  crewRequestId: string | null;
  move: WarrantyVisitMove | null;
  /** The outside crew's. */
  report: WarrantyVisitReport | null;
  reportPublished: boolean;
  returnNote: string | null;
}

/** A request's visit as its service reads it. */
export interface ServiceVisit {
  visit: WarrantyVisit | null;
  canPropose: boolean;
}

/** What the outside crew reads of the visit that it makes. */
export interface CrewVisit {
  move: WarrantyVisitMove | null;
  canAnswerMove: boolean;
  version: string;
}

/** Begins the keys of all that shows a visit. */
export const WARRANTY_VISITS = "warranty-visits";

export const warrantyVisit = (requestId: string) => {
  const path = at("requests", requestId, "warranty-visit");
  return read<ServiceVisit>([WARRANTY_VISITS, path], path);
};

/** Of all the fleet's machines, or of one. A change of branch gives another list. */
export const fleetWarrantyVisits = (branchName?: string | null, equipmentId?: string) =>
  read<WarrantyVisit[]>([WARRANTY_VISITS, "fleet", branchName, equipmentId], at("fleet", "warranty-visits"), {
    query: { equipmentId },
    refetchInterval: 30_000,
  });

export const claimWarrantyVisit = (claimId: string) => {
  const path = at("incoming-claims", claimId, "warranty-visit");
  return read<WarrantyVisit | null>([WARRANTY_VISITS, path], path, { refetchInterval: 15_000 });
};

export const crewWorkPath = (crewRequestId: string) =>
  at("requests", crewRequestId, "warranty-visit", "crew-work");

export const crewWarrantyVisit = (crewRequestId: string) => {
  const path = crewWorkPath(crewRequestId);
  return read<CrewVisit>([WARRANTY_VISITS, path], path, { refetchInterval: 30_000 });
};

export const factoryVisitQueue = () =>
  read<WarrantyVisit[]>([WARRANTY_VISITS, "factory-queue"], at("warranty-visits", "factory"), {
    refetchInterval: 30_000,
  });
