/*
 * Checks the month a report covers, the rounding of money and the text of the monthly push.
 */
import { expect, it } from "vitest";
import { monthlyReportPush, previousMonth, roughRubles } from "./monthTexts";

it("reports in January on December", () => {
  expect(previousMonth(new Date("2027-01-15T00:00:00Z"))).toBe("2026-12");
});

// Rounding to roubles comes before the choice of unit: 999,999 kopecks become 10,000 roubles and
// so read as thousands.
it.each([
  [999_999, "10 тыс. ₽"],
  [123_456, "1 235 ₽"],
  [1_234_567_800, "12,3 млн ₽"],
  [100_000_000, "1 млн ₽"],
])("%s kopecks are about %s", (kopecks, text) => {
  expect(roughRubles(kopecks)).toBe(text);
});

it("reports a month unless nothing happened", () => {
  const report = {
    month: "2027-03",
    requests: { created: 2, closed: 1, onTimePercent: 50 },
    costs: { total: 123_456 },
    claims: { compensation: 5000 },
    trouble: [1],
  };
  expect(monthlyReportPush(report)).toEqual({
    title: "Отчёт за март",
    body: "2 заявки, закрыто 1, 50 % в срок, затраты 1 235 ₽. По рекламациям возмещено 5 000 ₽. Часто отказывают: 1 машина",
  });
  // Claims and failing machines stay in this report, yet they alone don't make it worth sending.
  const nothing = { created: 0, closed: 0, onTimePercent: null };
  expect(monthlyReportPush({ ...report, requests: nothing, costs: { total: 0 } })).toBeNull();
});
