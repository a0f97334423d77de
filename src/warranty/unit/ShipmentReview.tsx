import { Activity, useState } from "react";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Lines } from "@/ui/Lines";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { shipmentReviewAction } from "../unitRules";
import { AssignForm } from "./AssignForm";
import { ReviewTextForm } from "./ReviewTextForm";
import { reviewLines } from "./reviewTexts";
import { ShipmentDisposition } from "./ShipmentDisposition";

interface Props {
  claim: Pick<ManufacturerClaim, "id" | "requestId" | "shipment">;
  /** The user's company got the claim. */
  incoming?: boolean;
  /** The user may act on it. */
  writable: boolean;
  /** The signed-in user, on the recipient's side. */
  actorId?: string;
  /** The user may hand an examination to another expert. */
  mayReassign?: boolean;
}

/** From the receipt of a removed unit to the end of its examination, and what becomes of it then. */
export function ShipmentReview({ claim, incoming = false, writable, actorId, mayReassign = false }: Props) {
  const [reassigning, setReassigning] = useState(false);
  const { shipment } = claim;
  const inspection = shipment?.inspection;
  if (!inspection) return null;
  const { expertise } = inspection;
  const { version, experts = [] } = shipment;
  const place = { claim, incoming, version };
  const isPublished = !!expertise?.publishedAt;
  const replaceable = incoming && writable && mayReassign && !isPublished ? expertise : undefined;
  const isReassigning = reassigning && !!replaceable;
  const step = shipmentReviewAction(inspection, incoming, writable, actorId);
  return (
    <>
      <Lines of={reviewLines(inspection)} />
      {replaceable && !isReassigning && (
        <PrimaryButton secondary title="Переназначить экспертизу" onPress={() => setReassigning(true)} />
      )}
      {!!version && (isReassigning || step === "ASSIGN") && (
        <AssignForm
          key={String(isReassigning)}
          place={place}
          experts={experts}
          replaced={isReassigning ? replaceable : undefined}
          close={() => setReassigning(false)}
        />
      )}
      {!!version && step && step !== "ASSIGN" && (
        // What was typed for the conclusion outlasts a reassignment that is called off.
        <Activity mode={isReassigning ? "hidden" : "visible"}>
          <ReviewTextForm key={step} place={place} step={step} />
        </Activity>
      )}
      {!!version && isPublished && (
        <ShipmentDisposition
          place={place}
          value={inspection.disposition}
          progress={shipment.returnProgress}
          writable={writable}
        />
      )}
    </>
  );
}
