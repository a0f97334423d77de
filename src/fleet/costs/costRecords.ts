import type { FailureCause } from "@/model/requests/failures";
import type { MachineCost } from "./costRules";

/** What a fleet's repairs and maintenance cost in a period. Sums are kopecks without VAT. */
export interface FleetCostReport {
  totals: Pick<MachineCost, "total" | "materials" | "labor" | "contractor" | "failures" | "repairDays">;
  rows: MachineCostRow[];
}

export interface MachineCostRow
  extends Pick<MachineCost, "total" | "failures" | "maintenance" | "repairDays" | "mtbfHours" | "requests"> {
  equipment: { id: string; inventoryNumber: string; manufacturer: string; model: string };
  /** Within the days that tell whether a machine fails often. */
  recentFailures: number;
}

/** Which models and units failed in a period. */
export interface FleetFailureReport {
  total: number;
  byModel: { manufacturer: string; model: string; perMachine: number; machines: number }[];
  byUnit: { unit: string; count: number; causes: { [C in FailureCause]?: number } }[];
}

export const COST_MONTHS = [
  { value: "3", label: "3 мес" },
  { value: "12", label: "12 мес" },
  { value: "24", label: "24 мес" },
] as const;
export type CostMonths = (typeof COST_MONTHS)[number]["value"];
