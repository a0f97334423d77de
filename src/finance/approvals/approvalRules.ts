/*
 * Turns the approval queue into filtered lists, lines of text and the schedule form's values. A
 * schedule makes a round trip: scheduleTexts writes it as field texts, scheduleBody validates
 * texts into a body, and scheduleIn chains the two so that the known and the typed can be compared
 * in one shape. isScheduled takes the same path to see whether the queue holds what was sent, but
 * with the `waitingSince` of the decision on the screen, so a newer moment in the queue plays no
 * part in it.
 */
import { hasKept } from "@/core/taken";
import {
  APPROVAL_CHOICES,
  APPROVAL_LABELS,
  type ApprovalKind,
  type ApprovalScheduleInput,
  approvalScheduleSchema,
} from "@/model/finance/approvals";
import { formatRub } from "@/model/money/roubles";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { ApprovalItem, ApprovalQueue, WaitingRevision } from "./approvalRecords";

/**
 * REVISION stands for the corrected acts, which come in a list of their own, and ALL for both
 * lists together.
 */
export type ApprovalFilter = ApprovalKind | "REVISION" | "ALL";

export const APPROVAL_FILTERS: readonly { value: ApprovalFilter; label: string }[] = [
  { value: "ALL", label: "Все" },
  { value: "REVISION", label: "Редакции актов" },
  ...APPROVAL_CHOICES,
];

/**
 * The objects pass through uncopied, and ApprovalsScreen relies on that when it looks a decision
 * up among the filtered ones.
 */
export const filteredQueue = ({ items, actRevisions }: ApprovalQueue, filter: ApprovalFilter) => ({
  items: items.filter(({ kind }) => filter === "ALL" || filter === kind),
  revisions: filter === "ALL" || filter === "REVISION" ? actRevisions : [],
});

/** The lines open the card on which the decision is taken. */
const LINK = { kind: "heading", tone: "blazeText" } as const;

/**
 * `outbound` decides whose move it is: the customer's for an act the user's company proposed,
 * otherwise the user's. `overdue` changes both the wording of the due day and the tone of the
 * caption.
 */
export function revisionLines(revision: WaitingRevision): Line[] {
  const { actNumber, seq, requestNumber, title, outbound, beforeTotal, afterTotal } = revision;
  const { waitingDays, waitingSince, dueOn, overdue } = revision;
  return [
    { text: dots(actNumber, `редакция № ${seq}`), ...LINK },
    dots(requestNumber, title),
    dots(
      outbound ? "Ждёт заказчика" : "Нужно ваше решение",
      `${formatRub(beforeTotal)} → ${formatRub(afterTotal)}`,
    ),
    {
      text: dots(
        `Дней ожидания: ${waitingDays}`,
        `с ${formatDate(waitingSince)}`,
        dueOn && `${overdue ? "Срок истёк" : "Ответ до"} ${formatDate(dueOn)}`,
      ),
      kind: "caption",
      tone: overdue ? "warn" : undefined,
    },
  ];
}

/**
 * The amount is tested against null and not for truth, so a decision about 0 roubles still shows
 * its sum.
 */
export const itemLines = (item: ApprovalItem): Line[] => [
  { text: dots(APPROVAL_LABELS[item.kind], item.requestNumber, item.title), ...LINK },
  dots(item.blockedWork, item.amount !== null && formatRub(item.amount)),
  {
    text: dots(
      `Ожидает с ${formatDate(item.waitingSince)}`,
      item.dueOn && `Работы или поставка к ${formatDate(item.dueOn)}`,
    ),
    kind: "caption",
  },
];

/**
 * Without a schedule there are no lines, and a missing deadline or deputy leaves out only its own.
 * The days are written as the record has them, not through formatDate.
 */
export function scheduleLines({ schedule }: ApprovalItem): Line[] {
  if (!schedule) return [];
  const { deadline, overdue, delegate, delegatedToMe } = schedule;
  return [
    deadline && {
      text: dots(overdue ? "Срок согласования истёк" : "Согласовать до", deadline),
      kind: "caption",
      tone: overdue ? "warn" : undefined,
    },
    delegate && {
      text: dots(delegatedToMe ? "Передано вам" : delegate.name, `${delegate.from} — ${delegate.through}`),
      kind: "caption",
    },
  ];
}

export type ScheduleTexts = Readonly<Record<"deadline" | "delegate" | "from" | "through", string>>;

/**
 * An empty string stands for nothing set, and scheduleBody turns it back into null. A decision
 * without a schedule therefore comes back as deadline null and delegate null.
 */
export const scheduleTexts = ({ schedule }: ApprovalItem): ScheduleTexts => ({
  deadline: schedule?.deadline ?? "",
  delegate: schedule?.delegate?.id ?? "",
  from: schedule?.delegate?.from ?? "",
  through: schedule?.delegate?.through ?? "",
});

/**
 * Gives undefined instead of throwing when the schema refuses the texts, since a failed safeParse
 * has no `data`. The days of a deputy count only when one is chosen: with an empty `delegate` even
 * a malformed `from` is dropped before validation.
 */
export function scheduleBody(
  { waitingSince }: Pick<ApprovalItem, "waitingSince">,
  { deadline, delegate, from, through }: ScheduleTexts,
): ApprovalScheduleInput | undefined {
  return approvalScheduleSchema.safeParse({
    sourceAt: waitingSince,
    deadline: deadline || null,
    delegate: delegate ? { id: delegate, from, through } : null,
  }).data;
}

/** A decision's day and deputy as its form would send them. */
export const scheduleIn = (item: ApprovalItem) => scheduleBody(item, scheduleTexts(item));

/**
 * The kind is part of the identity: the same id under another kind is a different decision.
 */
export const isSameDecision = (one: ApprovalItem, other: ApprovalItem): boolean =>
  one.id === other.id && one.kind === other.kind;

/** Whether a decision of the queue is this one, with what was sent of its day and deputy. */
export const isScheduled = (
  item: ApprovalItem,
  now: ApprovalItem,
  sent: Partial<ApprovalScheduleInput>,
): boolean => isSameDecision(item, now) && hasKept(scheduleBody(item, scheduleTexts(now)), sent);
