/*
 * Checks how the text values of a list query become typed filters, and which values are refused.
 * Defaults fill only what is absent.
 */
import { expect, test } from "vitest";
import { outcome } from "@/testing/outcome";
import { listRequestsSchema } from "./requestQueries";

const DEFAULTS = { page: 1, pageSize: 20, sort: "createdAt", order: "desc" };

test.each<[object, unknown]>([
  [{}, DEFAULTS],
  [{ status: "ASSIGNED" }, { ...DEFAULTS, status: ["ASSIGNED"] }],
  [
    { status: ["CLOSED", "DRAFT"], search: " 12 " },
    { ...DEFAULTS, status: ["CLOSED", "DRAFT"], search: "12" },
  ],
  [
    { page: "3", pageSize: "100", sort: "number" },
    { ...DEFAULTS, page: 3, pageSize: 100, sort: "number" },
  ],
])("the query %j", (query, expected) => {
  expect(outcome(listRequestsSchema, query)).toStrictEqual(expected);
});

// One unknown status refuses the whole list, and an empty `page` is an error, not a request for
// the default. Flags accept only "1", and a date needs its time.
test.each([
  { status: ["CLOSED", "OPEN"] },
  { page: "0" },
  { page: "" },
  { page: "2.5" },
  { pageSize: "101" },
  { overdue: "true" },
  { dateFrom: "2026-05-01" },
])("the query %j is refused", (query) => {
  expect(listRequestsSchema.safeParse(query).success).toBe(false);
});
