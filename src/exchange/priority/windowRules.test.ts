/*
 * Checks the lines that a service and a customer read about the same first window: missed,
 * answered or still running. The records differ only in the fields that matter to each case.
 */
import { expect, test } from "vitest";
import type { PriorityWindow } from "./priorityRecords";
import { windowLines } from "./windowRules";

/**
 * 09:00Z is expected as 12:00 in the texts, so these cases rely on times being shown three hours
 * ahead of UTC.
 */
const AT = "2026-05-04T09:00:00.000Z";
const missed: PriorityWindow = {
  listingId: "l",
  title: "Течь масла",
  publishedAt: AT,
  dueAt: AT,
  end: "EXPIRED",
  openedAt: AT,
};
const answered: PriorityWindow = { ...missed, firstOfferAt: AT, firstOfferMinutes: 12 };
/**
 * Drops the entries that don't apply, then the first line left. For a service that is the title,
 * so the deadline line stays in the expected texts; for a customer it is the deadline line itself.
 */
const texts = (window: PriorityWindow, forService: boolean) =>
  windowLines(window, forService).filter(Boolean).slice(1);

test.each([
  [
    "a service that was late",
    missed,
    true,
    ["Открылась общая биржа по сроку · срок 04.05.2026, 12:00", "Окно пропущено"],
  ],
  ["a service that answered", answered, true, [expect.anything(), "Первый отклик через 12 мин"]],
  [
    "a customer without an answer",
    missed,
    false,
    ["Общая биржа открылась · 04.05.2026, 12:00", "Окно пропущено"],
  ],
  [
    "a customer with an answer",
    answered,
    false,
    ["Общая биржа открылась · 04.05.2026, 12:00", "Первый отклик · 04.05.2026, 12:00"],
  ],
  [
    "a customer who waits",
    { ...missed, end: "ACTIVE", openedAt: undefined } as const,
    false,
    ["Ждём первый отклик"],
  ],
])("what %s reads", (_, window, forService, lines) => {
  expect(texts(window, forService)).toEqual(lines);
});
