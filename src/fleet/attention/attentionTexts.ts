/*
 * Turns attention records into the lines, titles and paths that the interface shows. The functions
 * are independent of each other except that `eventLines` takes the next step from `stepLine`, and
 * they hold no state; where a text depends on the time, the caller passes `now`. Optional lines
 * are written as `value && {…}`, so a returned list may hold an empty value in place of a line.
 * The wording of the last event line and the target from `eventPath` are chosen by the same test
 * of `requestId` and have to change together.
 */
import type { Href } from "expo-router";
import { REPAIR_CHECK_QUEUE_LABELS } from "@/model/fleet/fleetCodes";
import { CLARIFICATION_QUEUE_LABELS } from "@/model/requests/clarifications";
import type { OverdueVisitReply } from "@/model/requests/followUpVisits";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { confirmBy } from "@/requests/visits/confirmBy";
import type { Line } from "@/ui/Lines";
import type { Linked } from "@/ui/LinkLines";
import { type FleetAttentionItem, fleetAttentionTitle } from "../attentionRules";
import { branchLabel } from "../branches";
import { fleetHandoverWaitingText } from "../fleetTimes";
import type { FleetPendingHandover, RepairCheckQueueItem } from "../home/fleetRecords";
import type { FleetClarificationItem } from "./attentionList";

/**
 * Has no title: the status and number form the first line instead. Without a due time the last
 * line drops out, so "Срок" never stands alone.
 */
export const questionLink = (item: FleetClarificationItem): Linked => ({
  of: [
    dots(CLARIFICATION_QUEUE_LABELS[item.status], item.number),
    { text: dots(item.question, branchLabel(item.branchName)), kind: "secondary" },
    item.dueAt && { text: `Срок ${formatDateTime(item.dueAt)}`, kind: "secondary" },
  ],
  to: requestPath(item.requestId),
});

/**
 * The deadline shares one line with the machine and the branch, unlike that of a question, which
 * has a line to itself.
 */
export const visitLink = ({
  number,
  requestId,
  equipment,
  branch,
  replyDueAt,
}: OverdueVisitReply): Linked => {
  // Built without a check for null, so a visit must come with its reply deadline.
  const due = `Срок ${formatDateTime(replyDueAt)}`;
  return {
    title: dots("Просрочено подтверждение выезда", number),
    of: [{ text: dots(equipment, branchLabel(branch), due), kind: "secondary" }],
    to: requestPath(requestId),
  };
};

/**
 * The waiting text takes the present time in milliseconds, hence `getTime()`. A handover whose
 * recipient is null still gets a full title, with a substitute for the name.
 */
export const handoverLink = (handover: FleetPendingHandover, now: Date): Linked => ({
  title: dots("Передача смены", branchLabel(handover.branchName), handover.recipient ?? "Сотрудник удалён"),
  of: [{ text: fleetHandoverWaitingText(handover, now.getTime()), kind: "secondary" }],
  to: `/fleet-handovers/${handover.id}`,
});

/**
 * Joining an empty list of operators gives the empty text, which `||` replaces and `??` would
 * keep. `kind` follows the spread of `confirmBy`, so it wins over a kind that the spread might
 * bring. The hours are tested as an object, so a `current` of 0 still shows, as in "0 из 50
 * моточасов".
 */
export const repairCheckLines = (check: RepairCheckQueueItem, now: Date): Line[] => [
  dots(REPAIR_CHECK_QUEUE_LABELS[check.status], check.equipment),
  {
    text: dots(branchLabel(check.branchName), check.operators.join(", ") || "Машинист не назначен"),
    kind: "secondary",
  },
  check.dueAt && { ...confirmBy(check.dueAt, now), kind: "secondary" },
  check.hours && { text: `${check.hours.current} из ${check.hours.target} моточасов`, kind: "secondary" },
];

/**
 * Two separate links, because a check concerns both the repair it follows and the machine itself.
 */
export const repairCheckLinks = ({ request, equipmentId }: RepairCheckQueueItem): Line[] => [
  { text: dots("Исходный ремонт", request.number), to: requestPath(request.id) },
  { text: "Карточка машины", to: `/equipment/${equipmentId}` },
];

/** What is to be done next about an event, by whom and when. */
export const stepLine = (followUp: FleetAttentionItem["followUp"]): Line =>
  followUp && {
    text: dots(
      followUp.doneAt ? "Шаг выполнен" : `Следующий шаг до ${formatDateTime(followUp.dueAt)}`,
      followUp.assigneeName ?? "Ответственный не назначен",
    ),
    kind: "secondary",
    tone: followUp.doneAt ? "safe" : followUp.overdue ? "crit" : undefined,
  };

/** `replies`: the press leads to the answer that the claim's recipient waits for. */
export function eventLines(item: FleetAttentionItem, replies: boolean, now: Date): Line[] {
  // `deadlineAt` is the event's own deadline; that of the next step appears in the line from
  // `stepLine`. The machine's name is added just for events with a request. In the closing line
  // `replies` goes first, so it sets the wording even when there is a request.
  const { number, branchName, requestId, equipment, responsible, deadlineAt, followUp, since } = item;
  return [
    { text: dots(fleetAttentionTitle(item, now), number), tone: "paper" },
    { text: dots(branchLabel(branchName), requestId && equipment, responsible), kind: "secondary" },
    deadlineAt && { text: `Срок ${formatDateTime(deadlineAt)}`, kind: "secondary", tone: "warn" },
    stepLine(followUp),
    since && { text: `С ${formatDateTime(since)}`, kind: "secondary" },
    {
      text: replies ? "Ответить на запрос" : requestId ? "Открыть заявку" : "Открыть карточку машины",
      tone: "blazeText",
    },
  ];
}

/** The request of an event, or else its machine. */
export const eventPath = ({ requestId, equipmentId }: { requestId?: string | null; equipmentId: string }) =>
  (requestId ? requestPath(requestId) : `/equipment/${equipmentId}`) satisfies Href;
