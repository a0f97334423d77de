/*
 * Runs the platform's query schemas on small inputs and compares either the parsed value or the
 * messages of the refusal. The table covers defaults, conversion from text and date rules; a
 * separate test covers the page size limit and unknown fields.
 */
import { expect, test } from "vitest";
import {
  externalRepairHistorySchema,
  platformOverviewQuerySchema,
  platformRepairStatsQuerySchema,
  platformRequestsQuerySchema,
} from "./platformQueries";

// An object in the third column is the expected output, an array the expected messages in order.
// 31 February has the right form, so it gets past the pattern and fails as a day.
test.each([
  [platformRepairStatsQuerySchema, {}, { demo: "exclude" }],
  [
    platformRepairStatsQuerySchema,
    { dateFrom: "2026-03-10", dateTo: "2026-03-10" },
    { demo: "exclude", dateFrom: "2026-03-10", dateTo: "2026-03-10" },
  ],
  [platformRepairStatsQuerySchema, { dateFrom: "10.03.2026" }, ["Дата в формате ГГГГ-ММ-ДД"]],
  [platformRepairStatsQuerySchema, { dateTo: "2026-02-31" }, ["Такой даты нет"]],
  [
    platformRepairStatsQuerySchema,
    { dateFrom: "2026-03-10", dateTo: "2026-03-01" },
    ["Дата окончания раньше даты начала"],
  ],
  [platformOverviewQuerySchema, { weeks: "8" }, { weeks: 8, demo: "exclude" }],
  [platformOverviewQuerySchema, {}, { weeks: 12, demo: "exclude" }],
  [platformOverviewQuerySchema, { weeks: "3" }, ["Не меньше 4 недель"]],
  [platformOverviewQuerySchema, { weeks: "53" }, ["Не больше 52 недель"]],
  [platformRequestsQuerySchema, {}, { demo: "exclude", page: 1, pageSize: 50 }],
  [platformRequestsQuerySchema, { companyId: "1" }, ["Некорректный идентификатор"]],
  [externalRepairHistorySchema, { enabled: true }, { enabled: true }],
])("query %#", (schema, given, expected) => {
  const { data, error } = schema.safeParse(given);
  // On failure data is undefined, so the comparison falls through to the messages.
  expect(data ?? error?.issues.map(({ message }) => message)).toEqual(expected);
});

test("too large a page and unknown fields are refused", () => {
  expect(platformRequestsQuerySchema.safeParse({ pageSize: "101" }).success).toBe(false);
  expect(externalRepairHistorySchema.safeParse({ enabled: true, id: 1 }).success).toBe(false);
});
