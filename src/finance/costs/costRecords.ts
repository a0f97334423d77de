import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  RepairCostLine,
  RepairMarginQuery,
  RepairMarginReason,
  RepairRate,
} from "@/model/finance/repairCosts";

// Amounts are roubles.

export const repairCostRate = () =>
  read<RepairRate>(["/company/repair-cost-rate"], at("company", "repair-cost-rate"));

interface MarginGroup {
  key: string;
  label: string;
  margin: number;
}

export interface MarginRepair {
  id: string;
  number: string;
  title: string;
  clientKey: string;
  workType: string;
  revenue: number | null;
  costs: number | null;
  /** None while it can't be worked out. */
  margin: number | null;
  missing: RepairMarginReason[];
}

/** What a month's closed repairs have earned. */
export interface RepairMarginReport {
  total: { revenue: number; costs: number; margin: number; completed: number; preliminary: number };
  /** It holds only the last 500 repairs. */
  truncated: boolean;
  clients: MarginGroup[];
  workTypes: MarginGroup[];
  repairs: MarginRepair[];
}

/** A month YYYY-MM. */
export const repairMargin = (month: string) =>
  read<RepairMarginReport>(["repair-margin", month], at("company", "repair-margin"), {
    query: { month } satisfies RepairMarginQuery,
  });

interface CostLine {
  kind: RepairCostLine;
  planned: number | null;
  actual: number | null;
  difference: number | null;
}

/** What a repair was planned to cost, what it did cost, and what remains. */
export interface RepairCostsDetail {
  lines: CostLine[];
  knownCosts: number;
  /** How many parts have no cost price yet. */
  missingParts: number;
  /** Without VAT. */
  revenue: number | null;
  preliminary: boolean;
  contribution: number | null;
  /** The plan agreed for the repair. */
  marginBaseline: {
    approvedAt: string;
    margin: number | null;
    difference: number | null;
    revenueDifference: number | null;
    lines: { kind: RepairCostLine; planned: number | null; impact: number | null }[];
  } | null;
}
