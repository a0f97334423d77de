/*
 * Checks which answer is unfolded in the queue and how its caption reads. Two answers that share a
 * line key stand for the whole queue.
 */
import { expect, test } from "vitest";
import { answerCaption, answerId, shownAnswers } from "./queueRules";
import type { AcceptanceReviewQueueItem } from "./reviews";

const item: AcceptanceReviewQueueItem = {
  reviewId: "a",
  key: "visit:1",
  requestId: "r1",
  number: "SC-1",
  title: "Течь",
  label: "Выезд 1",
  period: "TODAY",
  answeredAt: "2026-06-01T09:00:00Z",
  hasPhoto: false,
  hasMeasurement: false,
};
/**
 * Has the same `key` as `item`, so a target is found only if the request matches too.
 */
const late = { ...item, reviewId: "b", requestId: "r2", period: "OVERDUE" } as const;
const items = [item, late];
const target = { requestId: "r2", row: "visit:1" };

test("a notification's answer is open until the user chooses himself", () => {
  expect(shownAnswers(items, "ALL", null, target).open).toBe(late);
  // The target is overdue and the filter says today, so it is neither shown nor open.
  expect(shownAnswers(items, "TODAY", null, target)).toEqual({ shown: [item], open: undefined });
  // An empty choice is the user's own folding, and the notification must not open the answer
  // again.
  expect(shownAnswers(items, "ALL", "", target).open).toBeUndefined();
  expect(shownAnswers(items, "ALL", answerId(item), target).open).toBe(item);
  expect(shownAnswers(items, "ALL", null, {}).open).toBeUndefined();
});

test("an answer says until when it is to be checked", () => {
  // Without `dueAt` the period is left out together with the deadline, though the item has one.
  expect(answerCaption(item)).toBe("Ответ от 01.06.2026, 12:00");
  expect(
    answerCaption({ ...late, dueAt: "2026-06-02T09:00:00Z", hasPhoto: true, hasMeasurement: true }),
  ).toBe("Просроченные · До 02.06.2026, 12:00 · Ответ от 01.06.2026, 12:00 · Фото · Замер");
});
