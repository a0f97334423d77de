import type { ClaimShipment } from "@/model/warranty/claimRecords";
import type { ShipmentFactoryReview, ShipmentResponse } from "@/model/warranty/unitBodies";

type WithoutVersion<Step> = Step extends unknown ? Omit<Step, "version"> : never;

/** A step as it is sent, without the version that goes along. */
export type UnitStep = WithoutVersion<ShipmentResponse | ShipmentFactoryReview>;

/** Whether the shipment shows a step, so that one whose answer was lost is known. */
export function hasTaken({ inspection, returnProgress }: ClaimShipment, step: UnitStep): boolean {
  const { response, resolution, expertise, disposition } = inspection ?? {};
  const returned = disposition?.returned;
  const says = (said: { text: string } | undefined, text: string) => said?.text === text.trim();
  if (!("action" in step)) return says(response, step.text);
  switch (step.action) {
    case "RESOLVE":
      return says(resolution, step.text);
    case "ASSIGN":
      return expertise?.assigneeId === step.assigneeId && expertise.dueOn === step.dueOn;
    case "PUBLISH":
      return expertise?.conclusion === step.text.trim();
    case "DISPOSITION":
      return disposition?.decision === step.decision && says(disposition, step.text);
    case "RETURN_SHIP":
      return returned?.trackNumber === step.trackNumber.trim();
    case "REMIND_RETURN":
      return !!returnProgress?.reminded;
    case "CONFIRM_RETURN":
      return !!returned?.receivedAt;
    case "DISPUTE_RETURN":
      return says(returned?.issue, step.text);
    case "RESOLVE_RETURN":
      return says(returned?.issue?.answer, step.text);
  }
}

/** Long enough for a ground, an explanation or a conclusion. */
export const isSaid = (text: string): boolean => text.trim().length >= 5;
