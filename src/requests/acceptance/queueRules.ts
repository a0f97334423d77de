import { codes } from "@/model/text/codes";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { AcceptanceReviewQueueItem } from "./reviews";

const periods = codes({
  ALL: "Все ответы",
  TODAY: "На сегодня",
  OVERDUE: "Просроченные",
  UPCOMING: "Предстоящие",
});
export const PERIOD_CHOICES = periods.choices;
export type Period = (typeof periods.codes)[number];

export const answerId = ({ reviewId, key }: AcceptanceReviewQueueItem) => `${reviewId}/${key}`;

/** The answer that a notification has led to. */
interface Target {
  requestId?: string;
  row?: string;
}

/** The answers of a period, and the one that is open: the user's choice, and before any the notification's. */
export function shownAnswers(
  items: readonly AcceptanceReviewQueueItem[],
  period: Period,
  chosen: string | null,
  { requestId, row }: Target,
) {
  const shown = items.filter((item) => period === "ALL" || item.period === period);
  const open = shown.find((item) =>
    chosen === null ? item.requestId === requestId && item.key === row : answerId(item) === chosen,
  );
  return { shown, open };
}

export function answerCaption(item: AcceptanceReviewQueueItem): string {
  const { period, dueAt, answeredAt, hasPhoto, hasMeasurement } = item;
  return dots(
    dueAt && dots(periods.labels[period], `До ${formatDateTime(dueAt)}`),
    `Ответ от ${formatDateTime(answeredAt)}`,
    hasPhoto && "Фото",
    hasMeasurement && "Замер",
  );
}
