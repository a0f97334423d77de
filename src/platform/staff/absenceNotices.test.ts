/*
 * Checks the exact wording of the notices to those who confirm absences and to the engineer who
 * asked. The two sample absences cover a span of days against a single day, and a kind with a
 * masculine noun against the neuter one.
 */
import { expect, test } from "vitest";
import { absenceDecisionText, absenceRequestText } from "./absenceNotices";

/**
 * Both end days count, so the 20th to the 30th makes 11 days.
 */
const vacation = { kind: "VACATION", startsOn: "2026-10-20", endsOn: "2026-10-30", comment: null } as const;
const dayAway = { kind: "OTHER", startsOn: "2026-10-20", endsOn: "2026-10-20", comment: "Суд" } as const;

test("the notices about a wished absence", () => {
  expect(absenceRequestText("Анна Ли", vacation)).toEqual({
    title: "Анна Ли просит отпуск",
    body: "20.10–30.10, 11 дней. Подтвердите или отклоните на «Сегодня»",
  });
  expect(absenceRequestText("Анна Ли", dayAway).body).toBe(
    "20.10, 1 день. «Суд». Подтвердите или отклоните на «Сегодня»",
  );
});

// The second row's reason is just spaces and must read like no reason at all; the third must lose
// the spaces around its text.
test.each([
  [
    dayAway,
    true,
    undefined,
    "Отсутствие 20.10 подтверждено",
    "Подтвердил: Ли А. Б. Заявки на эти дни вам не назначат",
  ],
  [
    vacation,
    false,
    "  ",
    "Отпуск 20.10–30.10 отклонён",
    "Отклонил: Ли А. Б. Уточните даты у диспетчера и отправьте заново",
  ],
  [
    vacation,
    false,
    " Сезон ",
    "Отпуск 20.10–30.10 отклонён",
    "Причина: «Сезон». Уточните даты у диспетчера и отправьте заново. Отклонил: Ли А. Б.",
  ],
])("the notice of a decision: %o, %s, %s", (absence, confirmed, reason, title, body) => {
  expect(absenceDecisionText(absence, confirmed, "Ли А. Б.", reason)).toEqual({ title, body });
});
