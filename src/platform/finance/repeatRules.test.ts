/*
 * Checks the repeat rules in two stages: finding the earlier repair that a request repeats, then
 * summing such pairs up by engineer and unit. The first half builds repair rows relative to a
 * fixed moment, so the limits can be tested to the millisecond. The second half feeds ready pairs
 * to the summary and does not depend on the search.
 */
import { expect, test } from "vitest";
import { findRepeatOf, findRepeatPairs, type RepairHistoryRow } from "./repeatPairs";
import { summarizeRepeatGroups, summarizeRepeatRepairs } from "./repeatSummary";

const DAY = 86_400_000;
const NOW = Date.parse("2026-06-30T12:00:00Z");
/**
 * The second argument moves the moment further into the past, in milliseconds.
 */
const ago = (days: number, more = 0) => new Date(NOW - days * DAY - more);

const repair = (id: string, closedAgo: number, more: Partial<RepairHistoryRow> = {}): RepairHistoryRow => ({
  id,
  equipmentId: "m",
  type: "REPAIR",
  status: "CLOSED",
  failedUnit: "ТНВД",
  createdAt: ago(closedAgo + 1),
  closedAt: ago(closedAgo),
  ...more,
});
/**
 * The unit differs from the default one in case and a trailing space, so each match also relies on
 * names being normalized.
 */
const request = repair("new", 0, {
  status: "ASSIGNED",
  failedUnit: "тнвд ",
  createdAt: ago(0),
  closedAt: null,
});

// The window excludes its start and includes its end: a gap of 0 fails, exactly 30 days passes,
// one millisecond more fails. A unit of nothing but signs normalizes to an empty name, and two
// empty names do not match.
test.each<[string, Partial<RepairHistoryRow>, Partial<RepairHistoryRow>, boolean]>([
  ["30 days before", {}, { closedAt: ago(30) }, true],
  ["a moment more", {}, { closedAt: ago(30, 1) }, false],
  ["at the same moment", {}, { closedAt: ago(0) }, false],
  ["still open", {}, { closedAt: null }, false],
  ["of another machine", {}, { equipmentId: "other" }, false],
  ["maintenance", {}, { type: "MAINTENANCE" }, false],
  ["before maintenance", { type: "MAINTENANCE" }, {}, false],
  ["of no named unit", { failedUnit: " —" }, { failedUnit: " —" }, false],
])("an earlier repair %s", (_what, later, earlier, isFound) => {
  const previous = repair("old", 5, earlier);
  expect(findRepeatOf({ ...request, ...later }, [previous])).toBe(isFound ? previous : null);
});

test("a repeat goes with the last repair before it, if that was closed in the period", () => {
  const pairs = (rows: RepairHistoryRow[], from = ago(90)) =>
    findRepeatPairs(rows, from, ago(0)).map(({ repeat, previous, days }) => [repeat.id, previous.id, days]);
  // Pairs follow the order of the rows, not of time. "b" was created 11 days ago and "a" closed 40
  // days ago, hence 29.
  expect(pairs([repair("a", 40), request, repair("b", 10)])).toEqual([
    ["new", "b", 10],
    ["b", "a", 29],
  ]);
  expect(pairs([repair("a", 40), request])).toEqual([]);
  // The gap is 29 days and 23 hours; days are rounded down.
  expect(pairs([repair("a", 29, { closedAt: ago(29, DAY - 3_600_000) }), request])).toEqual([
    ["new", "a", 29],
  ]);
  expect(pairs([repair("a", 10), { ...request, status: "CANCELLED" }])).toEqual([]);
  // The period is tested against the closing of the earlier repair, here 10 days ago and so before
  // its start.
  expect(pairs([repair("a", 10), request], ago(9))).toEqual([]);
});

/**
 * A higher number means a later creation.
 */
const pair = (number: number, previous = "old") => ({
  requestId: `r${number}`,
  number: `З-${number}`,
  createdAt: ago(30 - number),
  machine: "Э-14",
  unit: "Гидронасос",
  days: 3,
  previous: { id: previous, closedAt: ago(40), number: "З-0" },
});

test("repeats are counted by engineer and by unit", () => {
  const [orlov, zuev] = ["Орлов", "Зуев"].map((fullName) => ({ id: fullName, fullName }));
  const summary = summarizeRepeatRepairs({
    pairs: [pair(1)],
    closedByEngineer: [
      { engineer: zuev!, closed: 8 },
      { engineer: orlov!, closed: 3 },
      { engineer: null, closed: 1 },
    ],
    withUnit: [
      { id: "old", engineerId: "Орлов", unit: "гидро-насос" },
      { id: "x", engineerId: "Зуев", unit: " Гидро  насос" },
      { id: "y", engineerId: "Зуев", unit: "Гидро насос" },
    ],
  });
  // The 12 includes the repair without an engineer; 1 of 12 is 8.3 %.
  expect(summary).toMatchObject({ closed: 12, withUnit: 3, repeated: 1, share: 8.3, pairsTotal: 1 });
  expect(summary.engineers.map(({ id, share }) => [id, share])).toEqual([
    ["Орлов", 33.3],
    ["Зуев", 0],
  ]);
  // Three spellings share one key; once spaces are tidied, "Гидро насос" occurs twice and wins.
  expect(summary.units).toEqual([{ unit: "Гидро насос", closed: 3, repeated: 1, share: 33.3 }]);
});

test("the newest pairs are listed, and all are counted", () => {
  const pairs = Array.from({ length: 25 }, (_, index) => pair(index));
  const summary = summarizeRepeatGroups({ pairs, closedByEngineer: [], unitGroups: [] });
  // Nothing was closed, so the share is null, not zero.
  expect(summary).toMatchObject({ share: null, engineers: [], pairsTotal: 25 });
  expect(summary.pairs).toHaveLength(20);
  expect(summary.pairs[0]).toMatchObject({
    number: "З-24",
    previous: { number: "З-0", closedAt: ago(40).toISOString() },
  });
});
