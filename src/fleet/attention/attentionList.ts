/*
 * Narrows the fleet's events by branch, kind and quick filter, and counts what the quick filters
 * would show. `attentionList` sends the fleet items through `fleetAttentionQueue`, which ranks and
 * counts them, then adds visits and questions by rules of its own and passes repair checks and
 * handovers along beside them. It keeps no state: `now` comes from the caller, so one call judges
 * lateness and "today" by the same moment. The branch values it compares are the keys that
 * `branchOptions` offers.
 */
import { FLEET_ATTENTION_TYPES, type FleetAttentionKind } from "@/model/fleet/fleetCodes";
import type { CLARIFICATION_QUEUE_LABELS } from "@/model/requests/clarifications";
import type { OverdueVisitReply } from "@/model/requests/followUpVisits";
import { displayTimeZone, toZonedInput } from "@/model/time/timeZones";
import { type FleetAttentionFilter, type FleetAttentionItem, fleetAttentionQueue } from "../attentionRules";
import { branchKey, branchLabel } from "../branches";
import type { FleetPendingHandover, RepairCheckQueueItem } from "../home/fleetRecords";

/** A question about a request that waits for its answer or for whoever asked. */
export interface FleetClarificationItem {
  id: string;
  requestId: string;
  number: string;
  status: keyof typeof CLARIFICATION_QUEUE_LABELS;
  question: string;
  branchName: string | null;
  dueAt: string | null;
}

/** Everything that may need a dispatcher, from wherever it comes. */
export interface AttentionSources {
  items: readonly FleetAttentionItem[];
  branches: readonly { branchName: string | null }[];
  pending: readonly FleetPendingHandover[];
  repairChecks: readonly RepairCheckQueueItem[];
  visits: readonly OverdueVisitReply[];
  questions: readonly FleetClarificationItem[];
}

/**
 * The empty text means that no kind is chosen. The three kinds after it belong to sources other
 * than `items`, whose own kinds are those of `FleetAttentionKind`.
 */
type EventKind = "" | "CLARIFICATION" | "VISIT_REPLY" | "REPAIR_CHECK" | FleetAttentionKind;

export interface AttentionChoice {
  /** A branch key; the empty text lets all branches pass. */
  branch: string;
  kind: EventKind;
  filter: FleetAttentionFilter;
}

export const KIND_OPTIONS: readonly { value: EventKind; label: string }[] = [
  { value: "", label: "Все события" },
  { value: "CLARIFICATION", label: "Уточнения по заявкам" },
  { value: "VISIT_REPLY", label: "Просрочено подтверждение выезда" },
  { value: "REPAIR_CHECK", label: "Контроль после ремонта" },
  ...FLEET_ATTENTION_TYPES.choices,
];

/**
 * A null name gets the key "none", which differs from the empty text of the first option: one
 * selects entries without a branch, the other lets all pass.
 */
export const branchOptions = (branches: AttentionSources["branches"]) => [
  { value: "", label: "Все филиалы" },
  ...branches.map(({ branchName }) => ({ value: branchKey(branchName), label: branchLabel(branchName) })),
];

/** What the filters leave of each source, and how much each quick filter would show. */
export function attentionList(all: AttentionSources, choice: AttentionChoice, now: Date) {
  const { kind, filter } = choice;
  const zone = displayTimeZone();
  // The first ten characters are the day, so two instants match when they share a calendar day in
  // the display zone, not when they lie within 24 hours.
  const dayOf = (instant: string | Date | null) => toZonedInput(instant, zone).slice(0, 10);
  const ofKind = (...kinds: EventKind[]) => kind === "" || kinds.includes(kind);
  const isIn = (key: string) => (branchName: string | null) => key === "" || key === branchKey(branchName);
  // The user's own branch may be missing among those of the overview, whose entries then all show.
  const branch = branchOptions(all.branches).some(({ value }) => value === choice.branch)
    ? choice.branch
    : "";
  // `inShown` follows the branch after the fallback, `inHeld` the choice as made. If "branch:юг"
  // is chosen but missing from `all.branches`, items of all branches show, while visits and
  // questions stay limited to that branch.
  const inShown = isIn(branch);
  const inHeld = isIn(choice.branch);

  // Kind and branch are applied before the queue is built, so its counts respect them. The quick
  // filter goes in separately because it may narrow `visible` but not the counts.
  const queue = fleetAttentionQueue(
    all.items.filter((item) => ofKind(item.kind) && inShown(item.branchName)),
    filter,
    zone,
    now,
  );
  const visits = all.visits.filter((visit) => ofKind("VISIT_REPLY") && inHeld(visit.branch));
  const questions = all.questions.filter((item) => ofKind("CLARIFICATION") && inHeld(item.branchName));
  const late = questions.filter(({ status }) => status === "OVERDUE");
  // A question has one status, so it can't count both here and in `late`.
  const dueToday = questions.filter(
    ({ status, dueAt }) => status === "WAITING" && dayOf(dueAt) === dayOf(now),
  );
  // These cover the fleet items alone. With 2 overdue items, 1 visit and 3 late questions,
  // `overdue` becomes 6 below. Repair checks enter none of the counts.
  const { counts } = queue;
  // Repair checks ignore the quick filter. Visits are overdue by nature, so they show under "all"
  // and "overdue" and nowhere else.
  const lists = {
    events: queue.visible,
    repairChecks: all.repairChecks.filter((check) => ofKind("REPAIR_CHECK") && inShown(check.branchName)),
    visits: filter === "all" || filter === "overdue" ? visits : [],
    questions: { all: questions, unassigned: [], today: dueToday, overdue: late }[filter],
  };
  // Lists of 3, 1, 0 and 5 entries give 5. Zero means that all four are empty, which `empty`
  // relies on; handovers play no part in it.
  const length = Math.max(...Object.values(lists).map((list) => list.length));
  const hasEvents = all.items.length + all.repairChecks.length + all.visits.length > 0;
  return {
    ...lists,
    branch,
    handovers: ["REPAIR_CHECK", "VISIT_REPLY", "CLARIFICATION"].includes(kind)
      ? []
      : all.pending.filter((handover) => inShown(handover.branchName)),
    counts: {
      all: counts.all + visits.length + questions.length,
      unassigned: counts.unassigned,
      today: counts.today + dueToday.length,
      overdue: counts.overdue + visits.length + late.length,
    } satisfies Record<FleetAttentionFilter, number>,
    /** Of the longest list. */
    length,
    hasKinds: hasEvents || all.questions.length > 0,
    hasFilters: kind !== "REPAIR_CHECK" && all.items.length + visits.length + questions.length > 0,
    empty:
      length === 0 &&
      (hasEvents
        ? "По этим фильтрам событий нет."
        : "Нет открытых простоев, просроченных ремонтов и рекламаций, требующих ответа."),
  };
}
