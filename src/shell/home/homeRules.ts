import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestListItem } from "@/model/requests/requestList";
import { type CodeOf, codes } from "@/model/text/codes";

// Hours, days and months here are those of the phone's own clock.

export function greeting(date: Date): string {
  const hour = date.getHours();
  if (hour >= 5 && hour < 12) return "Доброе утро";
  if (hour >= 12 && hour < 18) return "Добрый день";
  return hour >= 18 && hour < 23 ? "Добрый вечер" : "Доброй ночи";
}

/** How many of the requests were completed in the month of the date. */
export function completedThisMonth(
  rows: readonly Pick<RequestListItem, "completedAt">[],
  date: Date,
): number {
  const month = (day: Date) => day.getFullYear() * 12 + day.getMonth();
  return rows.filter(({ completedAt }) => completedAt && month(new Date(completedAt)) === month(date)).length;
}

const deadlines = codes({
  overdue: "Просрочено",
  today: "Сегодня",
  tomorrow: "Завтра",
  later: "Позже",
  none: "Без срока",
});
export const DEADLINE_GROUP_LABELS = deadlines.labels;
type DeadlineKey = CodeOf<typeof deadlines.codes>;

type Planned = Pick<RequestListItem, "plannedAt">;

export interface DeadlineGroup<R extends Planned = RequestListItem> {
  key: DeadlineKey;
  title: string;
  items: R[];
}

/** The earliest first, requests without a date last. */
export function byPlannedAt(a: Planned, b: Planned): number {
  // The server writes all instants alike, so their texts are in the order of time.
  const [first, second] = [a.plannedAt ?? "9", b.plannedAt ?? "9"];
  return first < second ? -1 : Number(first > second);
}

/** An engineer's requests by when they are due, without empty groups. */
export function deadlineGroups<R extends Planned>(rows: readonly R[], now: Date): DeadlineGroup<R>[] {
  const midnight = (daysAhead: number) =>
    new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysAhead).getTime();
  const [tomorrow, dayAfter] = [midnight(1), midnight(2)];
  const keyOf = ({ plannedAt }: R): DeadlineKey => {
    if (!plannedAt) return "none";
    const due = Date.parse(plannedAt);
    if (due < now.getTime()) return "overdue";
    if (due < tomorrow) return "today";
    return due < dayAfter ? "tomorrow" : "later";
  };
  const sorted = [...rows].sort(byPlannedAt).map((row) => ({ row, key: keyOf(row) }));
  return deadlines.codes
    .map((key) => ({
      key,
      title: DEADLINE_GROUP_LABELS[key],
      items: sorted.filter((entry) => entry.key === key).map(({ row }) => row),
    }))
    .filter(({ items }) => items.length > 0);
}

const quickFilters = codes({
  overdue: "Срок прошёл",
  breakdown: "Аварии",
  unassigned: "Без инженера",
});
export const QUICK_FILTERS = quickFilters.codes;
export const QUICK_FILTER_LABELS = quickFilters.labels;
export type QuickFilter = CodeOf<typeof QUICK_FILTERS>;

type Filtered = Pick<RequestListItem, "plannedAt" | "status" | "type" | "onExchange" | "contractorName">;

const TESTS: Record<QuickFilter, (row: Filtered, now: Date) => boolean> = {
  overdue: ({ plannedAt, status }, now) =>
    !!plannedAt && Date.parse(plannedAt) < now.getTime() && !STATUS_META[status].terminal,
  breakdown: ({ type }) => type === "BREAKDOWN",
  unassigned: ({ status, onExchange, contractorName }) =>
    status === "DRAFT" && !onExchange && !contractorName,
};

/** What a dispatcher asked to see, in the order given. */
export function quickFilter<R extends Filtered>(
  rows: readonly R[],
  key: QuickFilter | null | undefined,
  now: Date,
): readonly R[] {
  return key ? rows.filter((row) => TESTS[key](row, now)) : rows;
}

/** How many of the requests each quick filter would show. */
export function quickFilterCounts(rows: readonly Filtered[], now: Date): Record<QuickFilter, number> {
  const count = (key: QuickFilter) => quickFilter(rows, key, now).length;
  return { overdue: count("overdue"), breakdown: count("breakdown"), unassigned: count("unassigned") };
}
