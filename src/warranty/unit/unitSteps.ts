import { hasKept } from "@/core/taken";
import type { ClaimShipment } from "@/model/warranty/claimRecords";
import type { ShipmentFactoryReview, ShipmentResponse } from "@/model/warranty/unitBodies";

type WithoutVersion<Step> = Step extends unknown ? Omit<Step, "version"> : never;

/** A step as it is sent, without the version that goes along. */
export type UnitStep = WithoutVersion<ShipmentResponse | ShipmentFactoryReview>;

/** Whether the shipment shows a step. */
export function hasTaken({ inspection, returnProgress }: ClaimShipment, step: UnitStep): boolean {
  const { response, resolution, expertise, disposition } = inspection ?? {};
  const returned = disposition?.returned;
  if (!("action" in step)) return hasKept(response, step);
  const { action, ...sent } = step;
  switch (step.action) {
    case "RESOLVE":
      return hasKept(resolution, sent);
    case "ASSIGN":
      return hasKept(expertise, sent);
    case "PUBLISH":
      return expertise?.conclusion === step.text.trim();
    case "DISPOSITION":
      return hasKept(disposition, sent);
    case "RETURN_SHIP":
      return hasKept(returned, sent);
    case "REMIND_RETURN":
      return !!returnProgress?.reminded;
    case "CONFIRM_RETURN":
      return !!returned?.receivedAt;
    case "DISPUTE_RETURN":
      return hasKept(returned?.issue, sent);
    case "RESOLVE_RETURN":
      return hasKept(returned?.issue?.answer, sent);
  }
}

/** What a ground, an explanation or a conclusion has to say at least. */
export const SAID_MIN = 5;
