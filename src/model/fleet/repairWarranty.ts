import { z } from "zod";
import { day } from "../server/fields";

/** The days until which the work and the parts of a fleet repair are under warranty. */
export const fleetRepairWarrantySchema = z.strictObject({
  laborUntil: day.nullable(),
  partsUntil: day.nullable(),
});
export type FleetRepairWarranty = z.infer<typeof fleetRepairWarrantySchema>;
