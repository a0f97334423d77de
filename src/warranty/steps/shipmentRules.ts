/*
 * Converts a shipment between the claim's record and the form's text fields, and counts the photos
 * that still fit. `shipmentTexts` fills the form, and `shipmentFields` reads it back into a body
 * or gives null.
 */
import { formatDateInput, parseDateInput } from "@/model/time/dateInput";
import { CLAIM_SHIPMENT_LIMITS } from "@/model/warranty/claimCodes";
import type { ClaimShipment } from "@/model/warranty/claimRecords";
import type { Typed } from "@/ui/formStore";
import type { UnitToShip } from "./claimStep";

type ShipmentTyped = Typed<"shippedAt" | "carrier" | "waybill" | "trackNumber">;

/**
 * An existing shipment keeps its own day; today is only the default for a new one.
 */
export const shipmentTexts = (
  shipment: Pick<ClaimShipment, "shippedAt" | "carrier" | "waybill" | "trackNumber"> | null,
  today: string,
): ShipmentTyped => ({
  shippedAt: formatDateInput(shipment?.shippedAt ?? today),
  carrier: shipment?.carrier ?? "",
  waybill: shipment?.waybill ?? "",
  trackNumber: shipment?.trackNumber ?? "",
});

/** How many photos the shipment still takes; the unit's nameplate is one of them. */
export const photosLeft = (
  shipment: Pick<ClaimShipment, "photoIds"> | null,
  unit: Pick<UnitToShip, "hasPhoto"> | null,
): number => CLAIM_SHIPMENT_LIMITS.MAX_PHOTOS - (shipment?.photoIds.length ?? 0) - (unit?.hasPhoto ? 1 : 0);

/** Nothing while the day or the carrier is missing. */
export function shipmentFields({ carrier, waybill, trackNumber, ...typed }: ShipmentTyped) {
  // A day that can't be parsed ends in the same null as an empty one.
  const shippedAt = parseDateInput(typed.shippedAt);
  // Blanks alone don't count as a carrier. In the optional numbers they become null, while other
  // text is sent as typed.
  if (!shippedAt || !carrier.trim()) return null;
  return {
    shippedAt,
    carrier,
    waybill: waybill.trim() ? waybill : null,
    trackNumber: trackNumber.trim() ? trackNumber : null,
  };
}
export type ShipmentFields = NonNullable<ReturnType<typeof shipmentFields>>;
