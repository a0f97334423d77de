import type { RepairQuality } from "@/model/fleet/fleetCodes";

/** How many checks after repairs had each result. */
export function repairQualityCounts(rows: readonly { result: RepairQuality }[]) {
  const counts: Record<RepairQuality, number> = { CONFIRMED: 0, PENDING: 0, REPEAT: 0, SUPERSEDED: 0 };
  for (const { result } of rows) counts[result] += 1;
  return counts;
}
