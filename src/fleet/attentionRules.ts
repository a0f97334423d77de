import { FLEET_ATTENTION_LABELS, type FleetAttentionKind } from "@/model/fleet/fleetCodes";
import { codes } from "@/model/text/codes";
import { type Instant, toZonedInput } from "@/model/time/timeZones";

/** An event that needs a fleet dispatcher. `kind` and `sourceId` together identify it. */
export interface FleetAttentionItem {
  kind: FleetAttentionKind;
  /** The record that raised the event. */
  sourceId: string;
  /** None for an event of a machine alone. */
  requestId: string | null;
  equipmentId: string;
  /** Of the request or the machine. */
  number: string;
  branchName: string | null;
  equipment: string;
  responsible: string;
  /** The event's own; that of the next step counts when there is one. */
  deadlineAt: string | null;
  since: string | null;
  /** The next step. */
  followUp: {
    assigneeId: string | null;
    assigneeName: string | null;
    dueAt: string;
    /** None while the step is open. */
    doneAt: string | null;
    overdue: boolean;
  } | null;
}

export const FLEET_ATTENTION_FILTERS = codes({
  all: "Все",
  unassigned: "Без ответственного",
  today: "Срок сегодня",
  overdue: "Просрочено",
});
export type FleetAttentionFilter = (typeof FLEET_ATTENTION_FILTERS.codes)[number];

function dueOf({ followUp, deadlineAt }: FleetAttentionItem): string | null {
  if (followUp?.doneAt) return null;
  return followUp?.dueAt ?? deadlineAt;
}

/** Counts the events of each filter, and ranks those that pass the chosen one. */
export function fleetAttentionQueue(
  items: readonly FleetAttentionItem[],
  filter: FleetAttentionFilter,
  timeZone: string,
  now: Instant = new Date(),
) {
  const dayOf = (instant: Instant) => toZonedInput(instant, timeZone).slice(0, 10);
  const queue = items.map((item) => {
    const due = dueOf(item);
    const dueTime = due ? new Date(due).getTime() : Number.POSITIVE_INFINITY;
    const overdue = dueTime <= new Date(now).getTime();
    const today = due !== null && !overdue && dayOf(due) === dayOf(now);
    const unassigned = !item.followUp?.doneAt && !item.followUp?.assigneeId;
    const passes = { all: true, unassigned, today, overdue };
    return { item, dueTime, passes, rank: overdue ? 0 : unassigned ? 1 : today ? 2 : 3 };
  });
  const passing = (some: FleetAttentionFilter) => queue.filter(({ passes }) => passes[some]);
  return {
    counts: {
      all: items.length,
      unassigned: passing("unassigned").length,
      today: passing("today").length,
      overdue: passing("overdue").length,
    },
    visible: passing(filter)
      // Two events without a due time are equal: their difference would be no number.
      .sort((a, b) => a.rank - b.rank || (a.dueTime === b.dueTime ? 0 : a.dueTime - b.dueTime))
      .map(({ item }) => item),
  };
}

const BEFORE_THE_DEADLINE: Partial<Record<FleetAttentionKind, string>> = {
  REPAIR_OVERDUE: "Срок ремонта сегодня",
  MAINTENANCE_OVERDUE: "Срок ТО сегодня",
  CLAIM_OVERDUE: "Срок ответа на рекламацию сегодня",
};

export function fleetAttentionTitle(
  { kind, deadlineAt }: Pick<FleetAttentionItem, "kind" | "deadlineAt">,
  now: Instant = new Date(),
): string {
  const ahead = deadlineAt !== null && new Date(deadlineAt) > new Date(now);
  return (ahead && BEFORE_THE_DEADLINE[kind]) || FLEET_ATTENTION_LABELS[kind];
}
