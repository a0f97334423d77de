/*
 * Posts a step of the service with the version on the screen, then uses the same step to recognise
 * it in the visit as read again. A new kind of step therefore also needs its case in stepShows.
 */
import { api } from "@/core/api";
import { at } from "@/core/at";
import { useChange } from "@/ui/useChange";
import type { WarrantyVisit } from "../warrantyVisit";
import type { VisitStep } from "./visitForms";
import { stepShows } from "./visitRules";
import { type ServiceSide, TOUCHED_BY_VISIT } from "./visitSides";

/** What the service does with the visit that it has proposed. */
export function useServiceStep(visit: WarrantyVisit, side: ServiceSide, done?: () => void) {
  return useChange({
    send: (step: VisitStep) =>
      api(side.path + at("actions"), { method: "POST", body: { ...step, version: visit.version } }),
    taken: (step) => side.becomes((now) => stepShows(now, step)),
    refresh: TOUCHED_BY_VISIT,
    refused: "here",
    done,
  });
}
