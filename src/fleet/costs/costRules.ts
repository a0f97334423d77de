import { computeTotals, type PricedLine, toKopecks } from "@/model/money/money";
import type { RequestType } from "@/model/requests/requestCodes";
import { tidy } from "@/model/text/tags";
import type { Instant } from "@/model/time/timeZones";

// What the repairs and the maintenance of a fleet's machines cost. All results are whole kopecks.

/** A machine fails often when it has so many failures within so many days. */
export const TROUBLE = { MIN_FAILURES: 3, WINDOW_DAYS: 90, REPEAT_DAYS: 30 } as const;
export const FAILURE_TYPES: readonly RequestType[] = ["REPAIR", "BREAKDOWN", "WARRANTY"];
export const MACHINE_YEARS = 5;
/** A rise of a machine's yearly costs above this share is reported. */
export const COST_GROWTH_PCT = 25;

export interface CostedRequest {
  /** Done by a contractor for an agreed price. */
  contracted: boolean;
  /** In roubles, like the prices of the parts and the labour rate. */
  contractPrice: number | null;
  parts: readonly PricedLine[];
  engineerHours: number | null;
  laborRate: number | null;
  /** Additional works, in kopecks. */
  additions?: { materials: number; labor: number };
  /** In kopecks. */
  compensation?: number;
  type: RequestType;
  createdAt: Instant;
  completedAt: Instant | null;
}

export interface RequestCost {
  materials: number;
  labor: number;
  contractor: number;
  total: number;
  unpricedParts: number;
}

/** Materials and labour without VAT; an agreed price as it is. */
export function requestCost(request: CostedRequest): RequestCost {
  if (request.contracted) {
    const contractor = toKopecks(request.contractPrice ?? 0);
    return { materials: 0, labor: 0, contractor, total: contractor, unpricedParts: 0 };
  }
  const { parts, engineerHours, laborRate, additions } = request;
  const own = computeTotals({ parts, hours: engineerHours ?? 0, laborRate, vatRate: null });
  const materials = own.materials + (additions?.materials ?? 0);
  const labor = own.labor + (additions?.labor ?? 0);
  return { materials, labor, contractor: 0, total: materials + labor, unpricedParts: own.unpricedParts };
}

export interface MachineCost extends RequestCost {
  /** Lowers the total, also below zero. */
  compensation: number;
  requests: number;
  failures: number;
  /** Before compensation. */
  failureCost: number;
  maintenance: number;
  /** From the creation to the completion of failures. */
  repairDays: number;
  workedHours: number | null;
  /** Engine hours between failures. */
  mtbfHours: number | null;
  costPerHour: number | null;
}

const DAY_MS = 86_400_000;

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** What a machine cost in a period, in which it worked so many engine hours. */
export function machineCost(requests: readonly CostedRequest[], workedHours: number | null): MachineCost {
  const costed = requests.map((request) => ({ request, cost: requestCost(request) }));
  const failures = costed.filter(({ request }) => FAILURE_TYPES.includes(request.type));
  const total = (part: keyof RequestCost) => sum(costed.map(({ cost }) => cost[part]));
  const compensation = sum(requests.map((request) => request.compensation ?? 0));
  const remaining = total("total") - compensation;
  const repairTime = sum(failures.map(({ request }) => repairMs(request)));
  const hours = workedHours !== null && workedHours > 0 ? workedHours : null;
  return {
    materials: total("materials"),
    labor: total("labor"),
    contractor: total("contractor"),
    compensation,
    total: remaining,
    unpricedParts: total("unpricedParts"),
    requests: requests.length,
    failures: failures.length,
    failureCost: sum(failures.map(({ cost }) => cost.total)),
    maintenance: requests.filter(({ type }) => type === "MAINTENANCE").length,
    repairDays: Math.round((repairTime / DAY_MS) * 10) / 10,
    workedHours,
    mtbfHours: hours && failures.length ? Math.round(hours / failures.length) : null,
    costPerHour: hours && Math.round(remaining / hours),
  };
}

const repairMs = ({ createdAt, completedAt }: CostedRequest) =>
  completedAt ? Math.max(0, new Date(completedAt).getTime() - new Date(createdAt).getTime()) : 0;

/** Of an even number of values the rounded mean of the middle two. */
export function median(values: readonly number[]): number | null {
  const sorted = [...values].sort((a, b) => a - b);
  const upper = sorted[Math.floor(sorted.length / 2)];
  const lower = sorted[Math.floor((sorted.length - 1) / 2)];
  if (upper === undefined || lower === undefined) return null;
  return sorted.length % 2 ? upper : Math.round((lower + upper) / 2);
}

/** Two names of a unit with the same key are one unit. */
export const unitKey = (name: string): string => tidy(name).toLowerCase().replaceAll("ё", "е");

interface YearlyTotal {
  year: number;
  total: number;
  /** The year is not over. */
  partial: boolean;
}

/** A steep rise from one whole year to the next. */
export function costTrend(
  years: readonly YearlyTotal[],
): { pct: number; last: YearlyTotal; prev: YearlyTotal } | null {
  const [last, prev] = years.filter(({ partial }) => !partial).sort((a, b) => b.year - a.year);
  if (!last || !prev || prev.year !== last.year - 1 || prev.total <= 0) return null;
  const pct = Math.round(((last.total - prev.total) / prev.total) * 100);
  return pct > COST_GROWTH_PCT ? { pct, last, prev } : null;
}
