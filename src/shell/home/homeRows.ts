import { EXCHANGE_FILTER_LABELS, type ExchangeFilter } from "@/model/exchange/exchange";
import { PRIORITIES } from "@/model/requests/requestCodes";
import type { RequestListItem } from "@/model/requests/requestList";
import { dots } from "@/model/text/texts";
import { byPlannedAt, deadlineGroups, QUICK_FILTER_LABELS, type QuickFilter, quickFilter } from "./homeRules";

/** A row of the home's list: the heading of a group, a new assignment to answer, or a request. */
export type HomeRow =
  | { kind: "heading"; key: string; title: string; count: number; late?: boolean }
  | { kind: "incoming" | "request"; key: string; item: RequestListItem };

const asRows = (kind: "incoming" | "request", items: readonly RequestListItem[]): HomeRow[] =>
  items.map((item) => ({ kind, key: item.id, item }));

const heading = (key: string, title: string, { length }: readonly unknown[], late?: boolean): HomeRow => ({
  kind: "heading",
  key: `head-${key}`,
  title,
  count: length,
  late,
});

/** The most urgent first, then the earliest; what is equal keeps the server's order. */
function byUrgency(a: RequestListItem, b: RequestListItem): number {
  return PRIORITIES.indexOf(b.priority) - PRIORITIES.indexOf(a.priority) || byPlannedAt(a, b);
}

const isAssigned = ({ status }: RequestListItem) => status === "ASSIGNED";

/** What an engineer has to answer and to do. */
export function engineerRows(items: readonly RequestListItem[], openedAt: Date): HomeRow[] {
  const active = [...items].sort(byUrgency);
  const incoming = active.filter(isAssigned);
  const groups = deadlineGroups(
    active.filter((item) => !isAssigned(item)),
    openedAt,
  );
  return [
    ...(incoming.length > 0 ? [heading("incoming", "Новые назначения", incoming)] : []),
    ...asRows("incoming", incoming),
    ...groups.flatMap(({ key, title, items: due }) => [
      heading(key, title, due, key === "overdue"),
      ...asRows("request", due),
    ]),
  ];
}

/** The engineer's requests that are still due today, in the order of the day. */
export function todaysRequests(items: readonly RequestListItem[], openedAt: Date): RequestListItem[] {
  const open = [...items].sort(byUrgency).filter(({ status }) => status !== "COMPLETED_BY_ENGINEER");
  return deadlineGroups(open, openedAt).find(({ key }) => key === "today")?.items ?? [];
}

/** Assignments that the company's own engineers have not opened. */
export function unseenRequests(items: readonly RequestListItem[]): RequestListItem[] {
  return items.filter(
    (item) => isAssigned(item) && item.assignedTo && !item.contractorName && !item.assigneeSeenAt,
  );
}

interface Chosen {
  onlyUnseen: boolean;
  quick: QuickFilter | null;
  exchange: ExchangeFilter | null;
}

/** The heading of a narrowed list says by what. */
const titleOf = ({ onlyUnseen, quick, exchange }: Chosen): string =>
  dots(
    exchange && EXCHANGE_FILTER_LABELS[exchange],
    onlyUnseen ? "Не открыли назначение" : quick && QUICK_FILTER_LABELS[quick],
  ) || "Заявки";

/** What everybody but an engineer watches over. */
export function dispatcherRows(items: readonly RequestListItem[], chosen: Chosen, openedAt: Date): HomeRow[] {
  const active = [...items].sort(byUrgency);
  const shown = chosen.onlyUnseen ? unseenRequests(active) : quickFilter(active, chosen.quick, openedAt);
  return shown.length > 0 ? [heading("all", titleOf(chosen), shown), ...asRows("request", shown)] : [];
}

/** The requests of a saved view, in its own order. */
export const viewRows = (items: readonly RequestListItem[]): HomeRow[] => asRows("request", items);

const FETCHED_AHEAD = 15;

/** The requests whose cards an engineer will want to open without a network. */
export function fetchedAhead(items: readonly RequestListItem[]): RequestListItem[] {
  return items
    .filter(({ status }) => status === "ASSIGNED" || status === "IN_PROGRESS" || status === "ON_OBJECT")
    .slice(0, FETCHED_AHEAD);
}
