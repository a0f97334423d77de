/*
 * Decides who may read repair costs and works out an estimate's planned margin. Inputs typed by
 * hand come first; labour falls back to the estimate's hours times the hourly rate, and parts to
 * zero when no part is listed. What stays null is unknown and is reported by name, and the margin
 * is withheld until nothing is unknown.
 */
import type { EstimateLine } from "@/estimates/estimateRecords";
import type { CompanyMode, Role } from "@/model/company/companies";
import type { EstimateCostBaseline, RepairCostInput } from "@/model/finance/repairCosts";
import { toKopecks, toRubles } from "@/model/money/money";
import { codes } from "@/model/text/codes";
import type { RepairCostsDetail } from "./costs/costRecords";

/** What a service centre keeps of a repair's costs. */
export interface RepairCostsRecord extends RepairCostsDetail {
  version: string;
  inputs: RepairCostInput;
  /** Of the engineer's report. */
  hours: number | null;
  /** The internal cost of an hour: the repair's own, else the company's. */
  effectiveHourlyRate: number | null;
}

export function canReadRepairCosts(role: Role, companyMode: CompanyMode): boolean {
  return companyMode === "SERVICE_CENTER" && (role === "ADMIN" || role === "MANAGER");
}

const planItems = codes({ labor: "Труд", parts: "Запчасти", trip: "Выезд", subcontract: "Подрядчики" });
export const ESTIMATE_PLAN_LABELS = planItems.labels;

export interface EstimatePlan extends EstimateCostBaseline {
  /** Of what is known. */
  costs: number;
  /** The names of what is not. */
  missing: string[];
}

type PlannedLine = Pick<Extract<EstimateLine, { kind: "WORK" }>, "kind" | "hours"> | { kind: "PART" };

export function estimatePlanMargin(
  net: number,
  lines: readonly PlannedLine[],
  inputs: RepairCostInput,
  effectiveHourlyRate: number | null,
): EstimatePlan {
  const hours = lines.reduce((sum, line) => sum + (line.kind === "WORK" ? line.hours : 0), 0);
  // No hours cost nothing even without a rate, while hours without a rate stay unknown: 3 hours at
  // 1500 give 4500, at null they give null.
  const labor = hours === 0 ? 0 : effectiveHourlyRate === null ? null : hours * effectiveHourlyRate;
  // A typed 0 wins over the fallback, since ?? passes over only null and undefined. A listed part
  // without a planned sum makes parts null, not 0.
  const values = {
    labor: inputs.plannedLabor ?? labor,
    parts: inputs.plannedParts ?? (lines.some(({ kind }) => kind === "PART") ? null : 0),
    trip: inputs.plannedTrip,
    subcontract: inputs.plannedSubcontract,
  };
  // Summed in whole kopecks so that fractions of a rouble don't drift; an unknown item adds 0 here
  // and is named in missing.
  const costs = Object.values(values).reduce<number>((sum, value) => sum + toKopecks(value ?? 0), 0);
  const missing = planItems.codes.filter((item) => values[item] === null);
  return {
    net,
    values,
    costs: toRubles(costs),
    missing: missing.map((item) => ESTIMATE_PLAN_LABELS[item]),
    margin: missing.length > 0 || lines.length === 0 ? null : toRubles(toKopecks(net) - costs),
  };
}
