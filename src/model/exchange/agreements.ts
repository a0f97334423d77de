import { codes } from "../text/codes";
import { withComma } from "../text/decimals";
import { dots } from "../text/texts";

// A fleet's standing contracts with those who repair its machines.

export const AGREEMENT_LIMITS = {
  /** Roubles per hour. */
  MAX_LABOR_RATE: 100_000,
  MAX_RESPONSE_HOURS: 336,
  MAX_REPAIR_HOURS: 8760,
  /** Roubles with VAT. */
  MAX_BUDGET: 100_000_000_000,
} as const;

const deadlines = codes({
  RESPONSE: "Выезд по договору",
  ARRIVAL: "Обещанное прибытие",
  REPAIR: "Сдача ремонта",
});
export const AGREEMENT_DEADLINES = deadlines.codes;
export const AGREEMENT_DEADLINE_LABELS = deadlines.labels;

const deadlineStates = codes({
  PLANNED: "По плану",
  SOON: "В ближайшие сутки",
  OVERDUE: "Просрочено",
  ON_TIME: "В срок",
  LATE: "Выполнено с опозданием",
});
export const AGREEMENT_DEADLINE_STATE_CODES = deadlineStates.codes;
export const AGREEMENT_DEADLINE_STATES = deadlineStates.labels;

// The platform's server applies the rest; the app reads none of it.

/** How long before a deadline it counts as soon. */
export const AGREEMENT_WARNING_HOURS = 24;

interface Terms {
  isActive: boolean;
  expired: boolean;
  /** Empty lists cover everything. */
  brands: readonly string[];
  siteIds: readonly string[];
}

/** Whether a request may run under the agreement. */
export function agreementFits(
  { isActive, expired, brands, siteIds }: Terms,
  { manufacturer, siteId }: { manufacturer: string; siteId: string },
): boolean {
  if (!isActive || expired) return false;
  const maker = manufacturer.toLowerCase();
  if (brands.length > 0 && !brands.some((brand) => brand.toLowerCase() === maker)) return false;
  return siteIds.length === 0 || siteIds.includes(siteId);
}

/** How a contractor has worked under agreements so far. */
export interface ContractorStats {
  requests: number;
  arrived: number;
  onTime: number;
  /** By how much acts exceeded their estimates on average. */
  overrunPercent: number | null;
  closed: number;
  /** For rework. */
  returns: number;
  avgRepairHours: number | null;
}

export const CONTRACTOR_SCORE_MIN_REQUESTS = 2;

/** 0 to 100 from what is known; what is not known does not count against the contractor. */
export function contractorScore(stats: ContractorStats): number | null {
  const { requests, arrived, onTime, overrunPercent, closed, returns, avgRepairHours } = stats;
  if (requests < CONTRACTOR_SCORE_MIN_REQUESTS) return null;
  const without = (share: number) => 1 - Math.min(1, share);
  const parts: [weight: number, value: number][] = [];
  if (arrived > 0) parts.push([40, onTime / arrived]);
  if (overrunPercent !== null) parts.push([25, without(Math.max(0, overrunPercent) / 30)]);
  if (closed > 0) parts.push([20, without((returns / closed) * 2)]);
  if (avgRepairHours !== null) parts.push([15, without(avgRepairHours / 72)]);
  if (parts.length === 0) return null;
  const sum = (of: (part: [number, number]) => number) => parts.reduce((total, part) => total + of(part), 0);
  return Math.round((sum(([weight, value]) => weight * value) / sum(([weight]) => weight)) * 100);
}

/** What speaks against the contractor. */
export function contractorScoreWeak(stats: ContractorStats): string[] {
  const { requests, arrived, onTime, overrunPercent, closed, returns, avgRepairHours } = stats;
  if (requests < CONTRACTOR_SCORE_MIN_REQUESTS) return [];
  return [
    arrived > 0 && onTime / arrived < 0.8 && `выезд в срок ${onTime} из ${arrived}`,
    overrunPercent !== null &&
      overrunPercent > 10 &&
      `по акту дороже сметы в среднем на ${withComma(overrunPercent)} %`,
    closed > 0 && returns / closed > 1 / 6 && `возвратов на доработку ${returns} из ${closed}`,
    avgRepairHours !== null && avgRepairHours > 24 && `ремонт в среднем ${avgRepairHours} ч`,
  ].filter((text) => text !== false);
}

/** The figures behind the score. */
export function contractorScoreReason(stats: ContractorStats): string {
  const { arrived, onTime, overrunPercent, closed, returns, avgRepairHours } = stats;
  const signs = { "1": "+", "0": "", "-1": "−" } as const;
  const sign = signs[String(Math.sign(overrunPercent ?? 0)) as keyof typeof signs];
  return dots(
    arrived > 0 && `выезд в срок ${onTime} из ${arrived}`,
    overrunPercent !== null && `смета → акт ${sign}${withComma(Math.abs(overrunPercent))} %`,
    closed > 0 && (returns === 0 ? "возвратов нет" : `возвратов ${returns} из ${closed}`),
    avgRepairHours !== null && `ремонт в среднем ${avgRepairHours} ч`,
  );
}

/** The best score first; without a score last. */
export function rankAgreements<A extends { stats: ContractorStats }>(agreements: readonly A[]): A[] {
  const score = ({ stats }: A) => contractorScore(stats) ?? -1;
  return [...agreements].sort((a, b) => score(b) - score(a));
}
