import type { RequestStatus, RequestType } from "@/model/requests/requestCodes";
import type { Instant } from "@/model/time/timeZones";
import { failedUnitKey, sameFailedUnit } from "./similarRepairs";

// Which repairs repeat an earlier one. The server applies these rules; requests and reports carry their results.

/** After that many days the failure of a repaired unit counts as a new one. */
export const REPEAT_REPAIR_DAYS = 30;

const DAY = 86_400_000;

export interface RepairHistoryRow {
  id: string;
  equipmentId: string;
  type: RequestType;
  status: RequestStatus;
  failedUnit: string | null;
  createdAt: Instant;
  closedAt: Instant | null;
}

export interface RepeatPair<Row> {
  repeat: Row;
  previous: Row;
  /** Full ones, from the closing of the earlier repair to the creation of the later. */
  days: number;
}

const time = (instant: Instant) => new Date(instant).getTime();

const isRepair = ({ type, failedUnit }: RepairHistoryRow) =>
  type !== "MAINTENANCE" && failedUnitKey(failedUnit) !== "";

/** The last repair of the same unit of the machine, if it was closed shortly before the request. */
export function findRepeatOf<Row extends RepairHistoryRow>(
  request: RepairHistoryRow,
  candidates: readonly Row[],
  days = REPEAT_REPAIR_DAYS,
): Row | null {
  if (!isRepair(request)) return null;
  let found: { row: Row; closed: number } | null = null;
  for (const row of candidates) {
    if (row.id === request.id || row.equipmentId !== request.equipmentId) continue;
    if (row.type === "MAINTENANCE" || !row.closedAt) continue;
    const closed = time(row.closedAt);
    const since = time(request.createdAt) - closed;
    if (since <= 0 || since > days * DAY || !sameFailedUnit(row.failedUnit, request.failedUnit)) continue;
    if (!found || closed > found.closed) found = { row, closed };
  }
  return found?.row ?? null;
}

/** The index of the first number that is not less than the value. */
export function lowerBound(sorted: readonly number[], value: number): number {
  let [from, to] = [0, sorted.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (sorted[middle]! < value) from = middle + 1;
    else to = middle;
  }
  return from;
}

const groupOf = ({ equipmentId, failedUnit }: RepairHistoryRow) =>
  `${equipmentId}|${failedUnitKey(failedUnit)}`;

/** The closed repairs of each unit of each machine, the first closed first. */
function closedRepairs<Row extends RepairHistoryRow>(rows: readonly Row[]) {
  const closed = rows
    .flatMap((row) =>
      row.status === "CLOSED" && row.closedAt && isRepair(row) ? [{ row, at: time(row.closedAt) }] : [],
    )
    .sort((a, b) => a.at - b.at || (a.row.id < b.row.id ? -1 : 1));
  const groups = new Map<string, { rows: Row[]; times: number[] }>();
  for (const { row, at } of closed) {
    const key = groupOf(row);
    const group = groups.get(key) ?? { rows: [], times: [] };
    groups.set(key, group);
    group.rows.push(row);
    group.times.push(at);
  }
  return groups;
}

/** The repeats of the repairs that were closed in a period, both its ends included. */
export function findRepeatPairs<Row extends RepairHistoryRow>(
  rows: readonly Row[],
  from: Instant,
  to: Instant,
  days = REPEAT_REPAIR_DAYS,
): RepeatPair<Row>[] {
  const groups = closedRepairs(rows);
  return rows.flatMap((repeat) => {
    const group = repeat.status !== "CANCELLED" && isRepair(repeat) && groups.get(groupOf(repeat));
    if (!group) return [];
    const created = time(repeat.createdAt);
    const last = lowerBound(group.times, created) - 1;
    const before = group.rows[group.rows[last]?.id === repeat.id ? last - 1 : last];
    const previous = before && findRepeatOf(repeat, [before], days);
    if (!previous?.closedAt) return [];
    const closed = time(previous.closedAt);
    if (closed < time(from) || closed > time(to)) return [];
    return [{ repeat, previous, days: Math.floor((created - closed) / DAY) }];
  });
}
