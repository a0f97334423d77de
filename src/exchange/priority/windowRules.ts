/*
 * Turns one window record into lines of text for its reader. A service gets the request's title
 * and its response time, a customer gets the times of the events.
 */
import { PRIORITY_DECLINE_REASON_LABELS, PRIORITY_WINDOW_END_LABELS } from "@/model/exchange/exchange";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";
import type { PriorityWindow } from "./priorityRecords";

/** How a first window went: to the service among those of all its customers, to the customer on his request. */
export function windowLines(window: PriorityWindow, forService: boolean): Line[] {
  const { title, end, dueAt, openedAt, firstOfferAt, firstOfferMinutes, declineReason } = window;
  const isCustomers = !forService;
  // Comparing with undefined keeps an answer after 0 minutes. A customer doesn't get the minutes,
  // and a window counts as missed only if it expired without a first offer.
  const answer =
    forService && firstOfferMinutes !== undefined
      ? `Первый отклик через ${firstOfferMinutes} мин`
      : end === "EXPIRED" && !firstOfferAt && "Окно пропущено";
  // Entries that don't apply stay in the array as false or undefined, so whoever reads it has to
  // skip them.
  return [
    forService && title,
    dots(PRIORITY_WINDOW_END_LABELS[end], `срок ${formatDateTime(dueAt)}`),
    isCustomers && openedAt && `Общая биржа открылась · ${formatDateTime(openedAt)}`,
    isCustomers && firstOfferAt && `Первый отклик · ${formatDateTime(firstOfferAt)}`,
    isCustomers && end === "ACTIVE" && !firstOfferAt && "Ждём первый отклик",
    declineReason && `Причина отказа · ${PRIORITY_DECLINE_REASON_LABELS[declineReason]}`,
    answer,
  ];
}
