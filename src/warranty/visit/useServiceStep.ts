import { api } from "@/core/api";
import { at } from "@/core/at";
import { useChange } from "@/ui/useChange";
import type { WarrantyVisit } from "../warrantyVisit";
import type { VisitStep } from "./visitForms";
import { type ServiceSide, TOUCHED_BY_VISIT } from "./visitSides";

/** How a step of the service shows in its visit. */
function shows(visit: WarrantyVisit, step: VisitStep): boolean {
  const { move, startsAt } = visit;
  switch (step.action) {
    case "WITHDRAW":
      return !!visit.withdrawnAt;
    case "REQUEST_CREW":
      return visit.crewRequested;
    case "MOVE":
      return [startsAt, move?.startsAt ?? ""].some((time) => Date.parse(time) === Date.parse(step.startsAt));
    case "CANCEL_MOVE":
      return move?.status === "WITHDRAWN";
    case "ACCEPT_REPORT":
      return visit.reportPublished;
    case "RETURN_REPORT":
      return visit.returnNote === step.note.trim();
  }
}

/** What the service does with the visit that it has proposed. */
export function useServiceStep(visit: WarrantyVisit, side: ServiceSide, done?: () => void) {
  return useChange({
    send: (step: VisitStep) =>
      api(side.path + at("actions"), { method: "POST", body: { ...step, version: visit.version } }),
    taken: (step) => side.becomes((now) => shows(now, step)),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
    done,
  });
}
