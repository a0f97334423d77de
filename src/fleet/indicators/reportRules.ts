import { DOWNTIME_CATEGORY_LABELS } from "@/model/operator/downtimes";
import { codes } from "@/model/text/codes";
import { addMonths } from "@/model/time/months";

/** Up to this day a report opens on the month before: the new one has hardly any figures. */
export const FLEET_REVIEW_DAYS = 5;
/** So many machines at most are flagged for replacement, of at least so many with a known cost. */
export const REPLACEMENT_WORST = 5;
export const REPLACEMENT_MIN_MACHINES = 3;
export const BUDGET_MONTHS = 3;
export const FLEET_TREND_MONTHS = 6;

/** Why machines stood: the categories of a downtime, and what a request waits for. */
const downtimeReasons = codes({
  REPAIR: "В ремонте",
  PARTS: "Ждёт запчасть",
  CONTRACTOR: "Ждёт подрядчика",
  NO_OPERATOR: "Нет машиниста",
  MAINTENANCE: "На ТО",
  OTHER: "Другая причина",
  NO_WORK_FRONT: DOWNTIME_CATEGORY_LABELS.NO_WORK_FRONT,
  WEATHER: DOWNTIME_CATEGORY_LABELS.WEATHER,
  ACCEPTANCE: "Ждёт приёмки работ",
  APPROVAL: "Ждёт согласования запчастей или допработ",
  VISIT: "Ждёт выезда",
  DISPATCH: "Ждёт назначения исполнителя",
});
export const FLEET_DOWNTIME_REASON_LABELS = downtimeReasons.labels;
export type FleetDowntimeReason = (typeof downtimeReasons.codes)[number];

/** How many months back a report opens, by the phone's own clock. */
export const defaultFleetMonthOffset = (now: Date = new Date()): 0 | 1 =>
  now.getDate() <= FLEET_REVIEW_DAYS ? 1 : 0;

/** The months of a trend that ends with the given one, from the oldest. */
export const trendMonths = (month: string, length: number = FLEET_TREND_MONTHS): string[] =>
  Array.from({ length }, (_, place) => addMonths(month, place + 1 - length));

interface MachineOwnership {
  /** The cost of an engine hour; null when nobody knows the hours. */
  perHour: number | null;
  ownership: number;
}

/** The dearest machines first. The worst of them are flagged, the cheapest never. */
export function rankReplacement<R extends MachineOwnership>(rows: readonly R[]): (R & { worst: boolean })[] {
  const known = rows.filter(({ perHour }) => perHour !== null).length;
  const flagged = known >= REPLACEMENT_MIN_MACHINES ? Math.min(REPLACEMENT_WORST, known - 1) : 0;
  return [...rows]
    .sort((a, b) => (b.perHour ?? -1) - (a.perHour ?? -1) || b.ownership - a.ownership)
    .map((row, place) => ({ ...row, worst: row.perHour !== null && place < flagged }));
}
