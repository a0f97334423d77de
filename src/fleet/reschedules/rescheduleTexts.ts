/*
 * Words the queue of proposed moves and the report on delays. Each function takes a record as it
 * was read and returns lines or a string, without any state or reading of the clock: whether a
 * window or an answer is late comes from the record's flags.
 */
import { VISIT_DELAY_CAUSES } from "@/model/fleet/fleetCodes";
import { requestPath } from "@/model/requests/requestLinks";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import { windowText } from "../fieldWork/visit/windowRules";
import type { RescheduleQueueRow, VisitDelayGroup } from "./rescheduleQueries";

/**
 * The order matters: with both flags set the window counts, since its end outweighs a late answer.
 */
const waitText = ({ expired, overdue }: RescheduleQueueRow) =>
  expired ? "Окно истекло" : overdue ? "Ответ просрочен" : "Ждём ответа";

export function queueLines(row: RescheduleQueueRow): Line[] {
  const { requestId, number, title, currentStartsAt, currentEndsAt, proposal, engineer, replyDueAt } = row;
  const { reason, remindedAt } = proposal;
  // The window in force comes before the proposed one. A proposal without a reminder leaves a
  // falsy last entry instead of a line.
  return [
    { text: dots(number, title), to: requestPath(requestId) },
    `Действует ${windowText({ startsAt: currentStartsAt, endsAt: currentEndsAt })}`,
    dots(`Предложено ${windowText(proposal)}`, reason),
    { text: dots(engineer, waitText(row), `до ${formatDateTime(replyDueAt)}`), kind: "caption" },
    remindedAt && { text: `Напомнили ${formatDateTime(remindedAt)}`, kind: "caption" },
  ];
}

/**
 * The number counts moves, not requests: one request moved twice adds 2.
 */
export const delayGroupText = ({ cause, events }: VisitDelayGroup): string =>
  dots(cause ? VISIT_DELAY_CAUSES.labels[cause] : "Категория не указана", String(events.length));

export function delayLines(event: VisitDelayGroup["events"][number]): Line[] {
  const { requestId, number, fromGroup, reason, previousStartsAt, startsAt } = event;
  return [
    { text: number, to: requestPath(requestId) },
    { text: dots(fromGroup ? "Общий выезд" : "Согласование окна", reason), kind: "caption" },
    { text: `${formatDateTime(previousStartsAt)} → ${formatDateTime(startsAt)}`, kind: "caption" },
  ];
}
