/*
 * Pins how the query string of a saved view becomes filters for the request list, how it is
 * rewritten before it is stored, and how a view's label shows its count. Expected instants are in
 * UTC, so each row with days also fixes the time zone used.
 */
import { expect, test } from "vitest";
import { requestViewFilters, saveRequestViewCommand } from "./savedViewRules";
import { savedViewLabel } from "./savedViews";

// Midnight on 1 March is 21:00Z the day before in the default zone and 14:00Z in Vladivostok. An
// impossible day is dropped, but an unknown status fails the whole parse and leaves the data
// undefined.
test.each<[string, string | undefined, object | undefined]>([
  [
    "from=2025-03-01&to=2025-03-31",
    undefined,
    { dateFrom: "2025-02-28T21:00:00.000Z", dateTo: "2025-03-31T20:59:59.999Z" },
  ],
  ["from=2025-03-01", "Asia/Vladivostok", { dateFrom: "2025-02-28T14:00:00.000Z" }],
  ["from=2025-13-01&search=123", undefined, { search: "123" }],
  ["page=3&pageSize=5&overdue=1&search=", undefined, { overdue: "1" }],
  [
    "status=ASSIGNED&status=IN_PROGRESS&priority=LOW&priority=HIGH",
    undefined,
    { status: ["ASSIGNED", "IN_PROGRESS"], priority: "HIGH" },
  ],
  ["status=ASSIGNED&status=LOST", undefined, undefined],
])("%s in %s asks for %j", (query, timeZone, filters) => {
  expect(requestViewFilters(query, timeZone).data).toEqual(filters);
});

test("a view is stored in one written form, and only with filters that work", () => {
  const stored = (name: string, query: string) => saveRequestViewCommand.safeParse({ name, query });
  expect(stored(" Мои ", "search=123&overdue=1&status=IN_PROGRESS&status=ASSIGNED&page=3").data).toEqual({
    name: "Мои",
    query: "overdue=1&search=123&status=ASSIGNED&status=IN_PROGRESS",
  });
  // The first query is empty once paging is removed; the second keeps its pair but fails the
  // filter schema.
  for (const query of ["page=3", "status=LOST"]) expect(stored("Мои", query).success).toBe(false);
  expect(stored(" ", "overdue=1").success).toBe(false);
});

test("a view says how much it finds, as far as that is known", () => {
  const view = { id: "v", name: "Срочные", query: "overdue=1", isDefault: false };
  expect(
    [{}, { total: 0 }, { total: 500, totalCapped: true }].map((count) =>
      savedViewLabel({ ...view, ...count }),
    ),
  ).toEqual(["Срочные", "Срочные · 0", "Срочные · 500+"]);
});
