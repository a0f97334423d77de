import type { FleetSubstitutionEvent } from "@/model/fleet/machineBodies";
import type { SubstitutionRow } from "../operatorRecords";

/** Whether the operator's list shows the event: a machine is gone once returned, or when it never was to come. */
export function showsEvent(
  rows: readonly SubstitutionRow[],
  id: string,
  phase: FleetSubstitutionEvent["phase"],
): boolean {
  const row = rows.find((one) => one.id === id);
  return row ? row.action !== phase : phase === "RETURN";
}
