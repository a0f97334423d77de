/*
 * Checks how typed days become a query: blanks set no bound, one day may be both ends, and
 * impossible, incomplete or reversed days give null.
 */
import { expect, test } from "vitest";
import { statsQuery } from "./platformRepairs";

test.each([
  ["", " ", { demo: "exclude" }],
  ["5.3.2026", "", { demo: "exclude", dateFrom: "2026-03-05" }],
  ["10.03.2026", "10.03.2026", { demo: "exclude", dateFrom: "2026-03-10", dateTo: "2026-03-10" }],
  ["31.02.2026", "", null],
  ["10.03.2026", "01.03.2026", null],
  ["", "10.03", null],
])("the period from '%s' to '%s'", (from, to, query) => {
  expect(statsQuery({ from, to, withDemo: false })).toEqual(query);
});
