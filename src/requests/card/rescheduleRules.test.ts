/*
 * Checks the texts and times offered when a visit is put off: two hours more, who is told, and
 * nine the next morning.
 */
import { expect, test } from "vitest";
import { plusTwoHours, rescheduled, tomorrowNine } from "./rescheduleRules";

// The later of plan and now counts: 15:01 gives 17:01, rounded up to 17:15, while a plan at 09:00
// loses to 10:07. An exact quarter such as 12:00 stays put.
test.each([
  ["10:07", null, "12:15"],
  ["10:00", null, "12:00"],
  ["10:07", "09:00", "12:15"],
  ["10:07", "15:01", "17:15"],
])("at %s with the plan at %s, two hours more is %s", (now, planned, expected) => {
  const at = (time: string) => `2026-03-05T${time}:00.000Z`;
  expect(plusTwoHours(planned && at(planned), at(now)).toISOString()).toBe(at(expected));
});

test.each([
  ["its engineer", { assignedTo: {} }, ". Исполнитель получит уведомление"],
  ["a contractor from the exchange", { contractor: {} }, ". Исполнитель получит уведомление"],
  [
    "one outside the platform",
    { agreement: { external: true, name: "Редуктор" } },
    ". Сообщите подрядчику сами: Редуктор",
  ],
  ["nobody", {}, ""],
])("a new time is told to %s", (_, performer, told) => {
  const request = { assignedTo: null, contractor: null, agreement: null, ...performer };
  // 09:00 UTC is expected as 12:00, so the text depends on the formatter's time zone.
  expect(rescheduled("2026-03-05T09:00:00Z", request as never)).toBe(`Новый срок — 05.03.2026, 12:00${told}`);
});

test.each([
  ["31.12.2027 23:59", "01.01.2028 09:00"],
  ["28.02.2028 00:30", "29.02.2028 09:00"],
])("the morning after %s is %s", (now, expected) => {
  expect(tomorrowNine(now)).toBe(expected);
});
