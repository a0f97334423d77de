import { at } from "@/core/at";
import type { Query } from "@/core/readNow";
import { becomes, type Taken } from "@/core/taken";
import type { WarrantyVisitStage } from "@/model/warranty/visitCodes";
import { claimWarrantyVisit, WARRANTY_VISITS, type WarrantyVisit, warrantyVisit } from "../warrantyVisit";
import type { VisitView } from "./visitRules";

/** One of the companies that agree on a visit: where its answers go, and how they show. */
interface Side<View extends VisitView> {
  view: View;
  /** Its steps go below this path. */
  path: string;
  becomes(is: (visit: WarrantyVisit) => boolean): Taken<unknown>;
}

export type ServiceSide = Side<"service">;
type FleetSide = Side<"fleet">;
export interface FactorySide extends Side<"factory"> {
  /** The claim of which the visit is a part. */
  claimId: string;
}
export type VisitSide = ServiceSide | FleetSide | FactorySide;

export const serviceSide = (requestId: string): ServiceSide => ({
  view: "service",
  path: at("requests", requestId, "warranty-visit"),
  becomes: (is) => becomes(warrantyVisit(requestId), ({ visit }) => !!visit && is(visit)),
});

export const fleetSide = (requestId: string, visits: Query<WarrantyVisit[]>): FleetSide => ({
  view: "fleet",
  path: at("fleet", "warranty-visits", requestId),
  becomes: (is) => becomes(visits, (all) => all.some((visit) => visit.requestId === requestId && is(visit))),
});

export const factorySide = (claimId: string): FactorySide => ({
  view: "factory",
  claimId,
  path: at("incoming-claims", claimId, "warranty-visit"),
  becomes: (is) => becomes(claimWarrantyVisit(claimId), (visit) => !!visit && is(visit)),
});

export const STAGES = { fleet: "FLEET", factory: "FACTORY" } as const satisfies Record<
  Exclude<VisitView, "service">,
  WarrantyVisitStage
>;

/** What a change of a visit touches. */
export const TOUCHED_BY_VISIT = [[WARRANTY_VISITS], ["requests"], ["incoming-claims"], ["fleet", "calendar"]];
