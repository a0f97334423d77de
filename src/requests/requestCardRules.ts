/*
 * Turns a request from the list into the texts of its card. `cardDetails` gives labelled rows and
 * `cardWaits` gives plain lines; both work from the times passed in instead of reading the clock,
 * and both leave out what doesn't apply.
 */
import { exchangeWaitingLabel } from "@/model/exchange/listingTexts";
import { PRIORITY_LABELS } from "@/model/requests/requestCodes";
import type { RequestListItem } from "@/model/requests/requestList";
import { REQUEST_WAITING_LABEL, REQUEST_WAITING_SIDE } from "@/model/requests/requestWaiting";
import { dots, shortName } from "@/model/text/texts";
import { deadlineLabel, formatDateTimeShort } from "@/model/time/dates";
import type { Instant } from "@/model/time/timeZones";
import { assigneeSeenLabel } from "./assigneeSeen";

export interface CardDetail {
  label: string;
  value: string;
  late?: boolean;
  /**
   * Set for these two alone: other priorities get no row.
   */
  priority?: "HIGH" | "CRITICAL";
}

/** The lower part of a request's card. `seenNow` is given where somebody watches over unopened assignments. */
export function cardDetails(item: RequestListItem, now: Date, seenNow?: Instant): CardDetail[] {
  const { site, client, contractorName, assignedTo, priority } = item;
  const deadline = deadlineLabel(item.plannedAt, item.status, now);
  // In the order shown. A condition that fails leaves a falsy value in its place, to be filtered
  // out below; an empty contractor name would leave an empty string, hence that member of the
  // type.
  const rows: (CardDetail | false | null | "")[] = [
    { label: "Объект", value: site.name },
    client && { label: "Клиент", value: client.name },
    contractorName && { label: "Исполнитель", value: contractorName },
    seenNow !== undefined &&
      assignedTo &&
      !contractorName && { label: "Инженер", ...engineerOf(item, assignedTo.fullName, seenNow) },
    deadline && { label: "Срок", value: deadline.text, late: deadline.overdue },
    (priority === "HIGH" || priority === "CRITICAL") && {
      label: "Приоритет",
      value: PRIORITY_LABELS[priority],
      priority,
    },
  ];
  return rows.filter((row) => !!row);
}

function engineerOf(item: RequestListItem, fullName: string, seenNow: Instant) {
  const name = shortName(fullName);
  const seen = assigneeSeenLabel(item, seenNow);
  // Once the request has been opened, or when there is no label, the name stands alone and `late`
  // is absent.
  if (!seen || item.assigneeSeenAt) return { value: name };
  // Shortens the phrase to fit after the name, as in `Гусев А. П. · не открыл · 50 мин`. A text
  // without that phrase stays as it is.
  return { value: dots(name, seen.text.replace("ещё не открывал", "не открыл")), late: seen.late };
}

/** Whose answer the request waits for, and how long it has been offered on the exchange. */
export function cardWaits({ waiting, exchangeWaiting }: RequestListItem, now: Date): string[] {
  // The two waits don't depend on each other: there may be none, one or both, with the awaited
  // answer first.
  const lines: string[] = [];
  if (waiting) {
    const { side, kind, dueAt } = waiting;
    const due = dueAt ? ` до ${formatDateTimeShort(dueAt, now)}` : "";
    lines.push(`Ждём: ${REQUEST_WAITING_SIDE[side]} · ${REQUEST_WAITING_LABEL[kind]}${due}`);
  }
  if (exchangeWaiting) lines.push(exchangeWaitingLabel(exchangeWaiting, now));
  return lines;
}
