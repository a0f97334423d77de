/*
 * Checks the pure site rules without rendering or a server: who may answer when, which input makes
 * a body, which captions a task gets, and what state a step leaves. The cases build on one task
 * that goes from assigned to reported to confirmed, each stage adding fields to the one before.
 */
import { expect, test } from "vitest";
import type { SiteReadiness } from "@/model/fleet/fieldVisits";
import type { FleetFieldWork } from "../queries";
import {
  assignBody,
  mayAnswerSite,
  type ObstacleStep,
  reportBody,
  type SiteAnswer,
  siteAfter,
  siteAnswer,
  siteState,
  taskLines,
} from "./siteRules";

/**
 * With neither result nor reportedAt, this is a task still under way.
 */
const task = {
  assigneeId: "a",
  assignee: "Барсуков",
  dueAt: "2027-03-01T10:00:00Z",
  assignedAt: "2027-02-27T10:00:00Z",
  obstacle: "Нет площадки",
};
const reported = { ...task, result: "Убрали породу", reportedAt: "2027-02-28T10:00:00Z" };

test.each([
  ["no task", undefined, true],
  ["a task under way", task, false],
  ["a task that is reported done", reported, true],
])("the customer's word with %s", (_what, given, expected) => {
  const siteReadiness = { status: "BLOCKED", note: "Нет площадки", at: "", task: given };
  expect(mayAnswerSite({ canCheckSite: true, siteReadiness } as FleetFieldWork)).toBe(expected);
  // Without the right to check the site, no stage of the task opens the answer.
  expect(mayAnswerSite({ canCheckSite: false, siteReadiness } as FleetFieldWork)).toBe(false);
});

test("only an obstacle has to be described, and blanks describe nothing", () => {
  expect(siteAnswer("READY", "")).toEqual({ status: "READY", note: "" });
  // Four characters are typed, but only two remain without the blanks, which is too short for an
  // obstacle.
  expect(siteAnswer("BLOCKED", " ab ")).toBeNull();
  expect(reportBody({ result: "  ab" })).toBeNull();
  // February has no 31st day, so the deadline doesn't parse and the chosen person alone makes no
  // step.
  expect(assignBody({ assigneeId: "a", due: "31.02.2027" })).toBeNull();
  expect(assignBody({ assigneeId: "", due: "01.03.2027" })).toBeNull();
});

test.each([
  [task, []],
  [reported, ["Убрали породу", "Ждём повторного подтверждения заказчика"]],
  [
    { ...reported, confirmedAt: "2027-02-28T12:00:00Z" },
    ["Нет площадки", "Убрали породу", "Готовность подтверждена"],
  ],
])("what is told of a task %#", (given, expected) => {
  // The first line, with the assignee and the formatted deadline, is skipped. Lines of absent
  // fields are falsy and filtered out, so the bare task leaves an empty list.
  const [, ...captions] = taskLines(given).filter(Boolean);
  expect(captions.map((line) => (typeof line === "object" ? line?.text : line))).toEqual(expected);
});

const blocked: SiteReadiness = { status: "BLOCKED", note: "Нет площадки", at: "2027-02-27T09:00:00Z" };
const { assigneeId } = task;
// What the server has made of an own step must not pass for a colleague's.
test.each<[string, SiteAnswer | ObstacleStep, SiteReadiness | null, SiteReadiness]>([
  ["an obstacle", { status: "BLOCKED", note: " Нет площадки" }, null, blocked],
  [
    "a task",
    { action: "ASSIGN", assigneeId, dueAt: "2027-03-01T10:00:00.000Z" },
    blocked,
    { ...blocked, task },
  ],
  [
    "a report",
    { action: "REPORT", result: "Убрали породу " },
    { ...blocked, task },
    { ...blocked, task: reported },
  ],
  [
    "a site that is ready again",
    { status: "READY", note: "" },
    { ...blocked, task: reported },
    { status: "READY", note: "", at: "now", task: { ...reported, confirmedAt: "now" } },
  ],
])("what is left by %s", (_what, step, before, after) => {
  // Both sides pass through siteState, which leaves out at, assignedAt, reportedAt and
  // confirmedAt. Deadlines are compared as parsed times, so 10:00:00Z equals 10:00:00.000Z, and
  // siteAfter has already trimmed the note or result.
  expect(siteState(siteAfter(before, step))).toEqual(siteState(after));
});
