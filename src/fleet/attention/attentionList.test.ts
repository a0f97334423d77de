/*
 * Checks which entries each filter lets through and what the list says when nothing is left. One
 * small set of sources serves all cases, and `shown` reduces a result to five lengths, so that a
 * row of the table can name its outcome in a short text.
 */
import { expect, test } from "vitest";
import type { OverdueVisitReply } from "@/model/requests/followUpVisits";
import type { FleetAttentionItem } from "../attentionRules";
import { branchKey } from "../branches";
import type { FleetPendingHandover, RepairCheckQueueItem } from "../home/fleetRecords";
import {
  type AttentionChoice,
  type AttentionSources,
  attentionList,
  type FleetClarificationItem,
} from "./attentionList";

/**
 * 13:00 in Moscow, so the event due at 09:00 UTC is an hour late.
 */
const now = new Date("2026-12-24T10:00:00Z");
/**
 * Holds only the fields these tests need, hence the cast. Without a follow-up the event counts as
 * nobody's.
 */
const event = (branchName: string | null, change: Partial<FleetAttentionItem> = {}) =>
  ({ kind: "DOWNTIME", deadlineAt: null, followUp: null, branchName, ...change }) as FleetAttentionItem;
const question = (status: FleetClarificationItem["status"], dueAt: string | null = null) =>
  ({ status, dueAt, branchName: "Юг" }) as FleetClarificationItem;

/**
 * The null branch in the overview stands for records without one; here only the repair check is
 * such a record.
 */
const sources: AttentionSources = {
  items: [event("Север"), event("Юг", { kind: "REPAIR_OVERDUE", deadlineAt: "2026-12-24T09:00:00Z" })],
  branches: [{ branchName: "Север" }, { branchName: "Юг" }, { branchName: null }],
  pending: [{ branchName: "Юг" } as FleetPendingHandover],
  repairChecks: [{ branchName: null } as RepairCheckQueueItem],
  visits: [{ branch: "Юг" } as OverdueVisitReply],
  // Today in Moscow, where 21:30 UTC is already tomorrow.
  questions: [question("WAITING", "2026-12-24T20:30:00Z"), question("WAITING", "2026-12-24T21:30:00Z")],
};
/**
 * The order of the numbers is events, questions, visits, handovers, repair checks.
 */
const shown = (choice: Partial<AttentionChoice>, all = sources) => {
  const list = attentionList(all, { branch: "", kind: "", filter: "all", ...choice }, now);
  const { events, questions, visits, handovers, repairChecks } = list;
  return [events, questions, visits, handovers, repairChecks].map(({ length }) => length).join(" ");
};

// For today, only the first question is left: 20:30 UTC is 23:30 in Moscow, while 21:30 UTC is
// 00:30 on the 25th. The late event is absent there and appears under overdue. Handovers stay
// under the downtime kind, and both they and the repair checks stay under each quick filter.
test.each<[string, Partial<AttentionChoice>, string]>([
  ["everything", {}, "2 2 1 1 1"],
  ["one branch, in any case", { branch: branchKey("ЮГ") }, "1 2 1 1 0"],
  ["no branch", { branch: branchKey(null) }, "0 0 0 0 1"],
  ["one kind", { kind: "DOWNTIME" }, "1 0 0 1 0"],
  ["questions", { kind: "CLARIFICATION" }, "0 2 0 0 0"],
  ["checks after repairs, whatever the quick filter", { kind: "REPAIR_CHECK", filter: "today" }, "0 0 0 0 1"],
  ["nobody's", { filter: "unassigned" }, "2 0 0 1 1"],
  ["due today", { filter: "today" }, "0 1 0 1 1"],
  ["late", { filter: "overdue" }, "1 0 1 1 1"],
  // Only what the user's branch asked the server for itself is narrowed to it.
  ["an own branch that the overview lacks", { branch: branchKey("Запад") }, "2 0 0 1 1"],
])("%s", (_what, choice, counts) => {
  expect(shown(choice)).toBe(counts);
});

test("counts what each quick filter would show, and says why nothing does", () => {
  const all = { branch: "", kind: "", filter: "all" } as const;
  // The counts cover events, questions and visits, but not handovers or repair checks: 2 + 2 + 1
  // gives 5 for all, and one event and one visit give 2 for overdue.
  expect(attentionList(sources, all, now).counts).toEqual({ all: 5, unassigned: 2, today: 1, overdue: 2 });
  // No source has this kind, so the text blames the filters and not a quiet fleet.
  expect(attentionList(sources, { ...all, kind: "CLAIM_INFO" }, now).empty).toBe(
    "По этим фильтрам событий нет.",
  );
  // The pending handover is left in on purpose of the case: it alone neither prevents the quiet
  // text nor brings up the kinds and filters.
  const nothing = { ...sources, items: [], repairChecks: [], visits: [], questions: [] };
  const quiet = attentionList(nothing, all, now);
  expect(quiet.empty).toMatch(/^Нет открытых простоев/);
  expect([quiet.hasKinds, quiet.hasFilters]).toEqual([false, false]);
});
