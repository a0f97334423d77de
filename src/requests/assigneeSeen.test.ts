/*
 * Pins down the label that tells whether an engineer has opened his assignment. The rows vary the
 * request, the current time and the nudge, and compare the whole result, text and lateness
 * together.
 */
import { expect, test } from "vitest";
import { assigneeSeenLabel } from "./assigneeSeen";

const assigned = { status: "ASSIGNED", assignedAt: "2026-06-10T06:00:00Z", assigneeSeenAt: null } as const;
const unopened = (text: string, late: boolean) => ({ text: `ещё не открывал · ${text}`, late });
const seen = (text: string) => ({ text: `видел в ${text}`, late: false });

// Waiting time is floored to minutes: 44:59 gives 44 and is not late, 45:00 reaches the default
// limit. A null nudge is never late, and a time before the assignment counts as zero.
test.each([
  [assigned, "2026-06-10T06:44:59Z", undefined, unopened("44 мин", false)],
  [assigned, "2026-06-10T06:45:00Z", undefined, unopened("45 мин", true)],
  [assigned, "2026-06-10T07:30:00Z", null, unopened("1 ч 30 мин", false)],
  [assigned, "2026-06-10T05:00:00Z", 15, unopened("0 ч", false)],
  // 00:30 in Moscow is the next day there, not yet in UTC.
  [{ ...assigned, assigneeSeenAt: "2026-06-10T20:30:00Z" }, "2026-06-10T20:59:00Z", 15, seen("23:30")],
  [
    { ...assigned, assigneeSeenAt: "2026-06-10T20:30:00Z" },
    "2026-06-10T21:30:00Z",
    15,
    seen("10.06.2026, 23:30"),
  ],
  [{ ...assigned, status: "IN_PROGRESS" }, "2026-06-10T09:00:00Z", undefined, null],
  [{ ...assigned, assignedAt: null }, "2026-06-10T09:00:00Z", undefined, null],
] as const)("%o at %s with a nudge of %s", (request, now, nudge, expected) => {
  expect(assigneeSeenLabel(request, now, nudge)).toEqual(expected);
});
