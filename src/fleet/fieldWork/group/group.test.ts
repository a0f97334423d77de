/*
 * Checks which typed lengths, starts and numbers of requests groupBody accepts, and which lines a
 * group gives on the screen of one of its requests.
 */
import { expect, test } from "vitest";
import type { VisitGroup } from "../queries";
import { groupBody, groupLines } from "./groupRules";

const startsAt = "01.03.2027 09:00";
/**
 * ids(2) gives r0 and r1: distinct ids where only their number matters.
 */
const ids = (count: number) => Array.from({ length: count }, (_, place) => `r${place}`);

// Covers both ends of the length, 30 and 240, a length off the step, a day that doesn't exist, and
// both sides of the limit: seven requests pass, none or eight don't.
test.each<[string, string, number, boolean]>([
  ["60", startsAt, 1, true],
  ["30", startsAt, 7, true],
  ["240", startsAt, 1, true],
  ["45", startsAt, 1, false],
  ["0", startsAt, 1, false],
  ["270", startsAt, 1, false],
  ["", startsAt, 1, false],
  ["час", startsAt, 1, false],
  ["60", "31.02.2027", 1, false],
  ["60", startsAt, 0, false],
  ["60", startsAt, 8, false],
])("%s minutes from %s for %i requests can be proposed: %s", (minutes, start, count, expected) => {
  expect(groupBody({ minutes, startsAt: start }, ids(count)) !== null).toBe(expected);
});

test("a group names its machines that can't be worked on, and leads to the other requests", () => {
  // Only the requests are given, as groupLines reads nothing else of a group. The filter below
  // takes out the empty entry that the unblocked machine leaves.
  const requests = [
    { id: "own", number: "BL-1", title: "Стук", blockReason: null },
    { id: "other", number: "BL-2", title: "Люфт", blockReason: "Машина в рейсе" },
  ];
  expect(groupLines({ requests } as VisitGroup, "own").filter(Boolean)).toEqual([
    "BL-1 · Стук",
    { text: "BL-2 · Люфт", to: "/request/other" },
    { text: "BL-2 · Препятствие · Машина в рейсе", tone: "warn" },
  ]);
});
