/*
 * Tests rating summaries, their Russian wording, the overview of all engineers, one engineer's
 * month and the notification of a low score. The `rated` helper makes short records whose number
 * also sets the day, so a higher number is a newer rating.
 */
import { expect, test } from "vitest";
import {
  clientRatingsText,
  customerRatingSummaryText,
  customerRatingText,
  engineerMonthRatings,
  engineerRatingsText,
  lowRatingNotificationText,
  publicCustomerRating,
  ratingSummary,
  summarizeRatings,
} from "./ratings";

test("summaries", () => {
  expect(ratingSummary([])).toBeNull();
  // 14 / 3 = 4.67 is rounded to 4.7; the next case has four scores, one short of a public rating.
  expect(ratingSummary([4, 5, 5])).toEqual({ average: 4.7, count: 3 });
  expect(publicCustomerRating([5, 5, 5, 5])).toBeNull();
  expect(customerRatingSummaryText({ average: 4.5, count: 12 })).toBe(
    "Оценка заказчиков: 4,5 из 5 · 12 оценок",
  );
  expect(engineerRatingsText({ average: 5, count: 1 })).toBe("Оценки заказчиков: 5,0 из 5 · 1 оценка");
  expect(clientRatingsText({ average: 3.7, count: 3 })).toBe("Ваши оценки за месяц: средняя 3,7 · 3 оценки");
  expect(customerRatingText({ score: 2, comment: "Долго" })).toBe("Оценка заказчика: 2 из 5 · Долго");
});

/**
 * The number becomes the second digit of the day, so it must stay within 1 to 9.
 */
const rated = (number: number, score: number, name: string | null, comment: string | null = null) => ({
  requestId: `r${number}`,
  number: String(number),
  score,
  comment,
  createdAt: `2026-05-0${number}T10:00:00.000Z`,
  engineer: name === null ? null : { id: name, fullName: name },
});

test("the overview names the weakest engineers and the newest low ratings first", () => {
  // The scores add up to 18, an average of 3. Белов and Яров both average 3, but Белов has two
  // ratings and leads; Ёлкин and Жуков tie on both counts and go by name. Rating 4 has no
  // engineer, so it forms no group but still appears among the low ones.
  const ratings = [
    rated(1, 3, "Яров", "Грязно"),
    rated(2, 4, "Ёлкин"),
    rated(3, 4, "Жуков"),
    rated(4, 1, null),
    rated(5, 3, "Белов"),
    rated(6, 3, "Белов"),
  ];
  // Six ratings against five closed requests would make 120 per cent; the share is held at 100.
  // The limit of 3 drops rating 1, the oldest low one.
  const overview = summarizeRatings(5, ratings, 3);
  expect(overview).toMatchObject({
    rated: 6,
    average: 3,
    ratedShare: 100,
    distribution: [1, 0, 3, 2, 0],
  });
  expect(overview.engineers.map(({ fullName }) => fullName)).toEqual(["Белов", "Яров", "Ёлкин", "Жуков"]);
  expect(overview.recentLow.map(({ number, engineer }) => [number, engineer])).toEqual([
    ["6", "Белов"],
    ["5", "Белов"],
    ["4", null],
  ]);
  expect(summarizeRatings(0, [])).toMatchObject({ average: null, ratedShare: null });
});

test("an engineer's month holds the three newest comments", () => {
  // Day 4 has an empty comment and is passed over, which lets day 2 in.
  const month = [1, 2, 3, 4, 5].map((day) => rated(day, 5, "Белов", day === 4 ? "" : `День ${day}`));
  expect(engineerMonthRatings(month)?.comments.map(({ comment }) => comment)).toEqual([
    "День 5",
    "День 3",
    "День 2",
  ]);
  expect(engineerMonthRatings([])).toBeNull();
});

// Exactly 200 letters are quoted whole; the 201st brings the cut and the ellipsis.
test.each([
  [null, "Инженер Белов · Комментария нет — позвоните заказчику, узнайте причину"],
  ["я".repeat(200), `Инженер Белов · «${"я".repeat(200)}»`],
  ["я".repeat(201), `Инженер Белов · «${"я".repeat(200)}…»`],
])("notification of a low rating %#", (comment, body) => {
  expect(lowRatingNotificationText("заявка 7", { score: 2, comment }, "Белов")).toEqual({
    title: "Оценка заказчика: заявка 7 — 2 из 5",
    body,
  });
});
