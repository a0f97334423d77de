/*
 * Follows a claim's failed part back to the recipient: its shipment, photos and inspection, the
 * review, and the form that confirms receipt. Everything is read from the claim passed in; the one
 * piece of local state is whether the receipt form is open.
 */
import { useState } from "react";
import { useCan, useSession } from "@/core/session";
import { ReplacementSearch } from "@/equipment/list/ReplacementSearch";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { Group } from "@/ui/Group";
import { PrimaryButton } from "@/ui/PrimaryButton";
import { Row } from "@/ui/Row";
import { Section } from "@/ui/Section";
import { ClaimPhotos } from "../claim/ClaimPhotos";
import { claimPath } from "../claimSide";
import { ClaimShipmentInspection } from "../unit/ClaimShipmentInspection";
import { ShipmentReview } from "../unit/ShipmentReview";
import { shipmentMayReassign } from "../unitRules";
import { unitRows } from "./incomingCardRules";
import { ReceiptForm } from "./ReceiptForm";

/** The failed part on its way to the recipient, its receipt and its examination. */
export function IncomingUnit({ claim }: { claim: ManufacturerClaim }) {
  const { user } = useSession();
  const decides = useCan()("claim:decide");
  const [receiving, setReceiving] = useState(false);
  const { shipment, partRequested, fields, status } = claim;
  // Either a request for the part or a shipment is enough, so the section can stand with no
  // shipment yet and the code below has to allow for that. The check on `user` lets his role and
  // id be read further down.
  if (!user || (!partRequested && !shipment)) return null;
  const { role, companyMode } = user;
  const photoBase = `/api/v1${claimPath({ claim, incoming: true }, "shipment", "photos")}`;
  // The serial of the unit actually removed comes before the one written in the claim. `||` also
  // passes over an empty text, which `??` would keep.
  const serial = shipment?.removedUnit?.serial || fields.failedPartSerial;
  // Holds the shipment just while this user may still confirm it. Once `receivedAt` is set, both
  // the button and the form go, even if `receiving` is still true.
  const awaited = decides && !shipment?.receivedAt ? shipment : null;
  return (
    <Section title="Возврат детали">
      <Group gap="sm">
        {unitRows(shipment).map((row) => (
          <Row key={row.label} {...row} />
        ))}
      </Group>
      {shipment && (
        <>
          <ClaimPhotos base={photoBase} photos={shipment.photoIds} />
          <ClaimShipmentInspection shipment={shipment} photoBase={photoBase} />
        </>
      )}
      {companyMode === "FACTORY" && serial && <ReplacementSearch initialSerial={serial} />}
      <ShipmentReview
        claim={claim}
        incoming
        writable={decides && status !== "WITHDRAWN"}
        actorId={user.id}
        mayReassign={shipmentMayReassign(companyMode, role)}
      />
      {awaited && receiving && (
        <ReceiptForm claim={claim} shipment={awaited} close={() => setReceiving(false)} />
      )}
      {awaited && !receiving && (
        <PrimaryButton
          title={awaited.removedUnit ? "Принять снятый узел" : "Деталь получена"}
          onPress={() => setReceiving(true)}
        />
      )}
    </Section>
  );
}
