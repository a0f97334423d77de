/*
 * Checks the fleet's rules as plain functions: the attention queue and its titles, where machines
 * are, why they stand, the texts and deadlines built from times, and the checks after a repair.
 * Almost all of the moments are set against one fixed now, so the results don't depend on the
 * clock.
 */
import { expect, it } from "vitest";
import { type FleetAttentionItem, fleetAttentionQueue, fleetAttentionTitle } from "./attentionRules";
import { groupByLocation, pickEquipmentLocation } from "./equipmentLocation";
import { fleetSiteState } from "./fleetSiteState";
import { fleetDeadlineShiftText, fleetHandoverWaitingText, visitRescheduleReplyDue } from "./fleetTimes";
import { repairCheckDeadline, repairCheckSteps } from "./repairChecks";

const now = "2026-10-20T10:00:00.000Z";

/**
 * The cast lets an item carry just the fields set here. Without a step followUp is null, which the
 * queue counts as unassigned.
 */
const item = (sourceId: string, deadlineAt: string | null, step?: object) =>
  ({ kind: "REPAIR_OVERDUE", sourceId, deadlineAt, followUp: step ?? null }) as FleetAttentionItem;
/**
 * The overrides are spread last, so a case can replace doneAt and leave the rest as it is.
 */
const step = (dueAt: string, over = {}) => ({ assigneeId: "someone", dueAt, doneAt: null, ...over });

it("ranks the events that need a dispatcher", () => {
  // Now is 15:00 in Yekaterinburg, five hours ahead of UTC. The step due at 20:30 UTC falls at
  // 01:30 on 21 October there, so it is not due today; the one due at 18:00 UTC falls at 23:00 and
  // is.
  const items = [
    item("done", "2026-10-01T00:00:00Z", step("2026-10-02T00:00:00Z", { doneAt: now })),
    item("tomorrow here", null, step("2026-10-20T20:30:00Z")),
    item("nobody, no deadline", null),
    item("nobody, today", "2026-10-20T11:00:00Z"),
    item("today", "2026-10-01T00:00:00Z", step("2026-10-20T18:00:00Z")),
    item("due now", null, step(now)),
  ];
  const queue = (filter: "all" | "today" | "overdue") => {
    const { counts, visible } = fleetAttentionQueue(items, filter, "Asia/Yekaterinburg", now);
    // The counts are the same under each filter, for they cover all six items and not just the
    // visible ones.
    expect(counts).toEqual({ all: 6, unassigned: 2, today: 2, overdue: 1 });
    return visible.map(({ sourceId }) => sourceId);
  };
  expect(queue("all")).toEqual([
    "due now",
    "nobody, today",
    "nobody, no deadline",
    "today",
    "tomorrow here",
    "done",
  ]);
  // The item named "today" has a deadline long past, but its step is due later today, and the step
  // decides.
  expect(queue("today")).toEqual(["nobody, today", "today"]);
  // A step due at exactly now is overdue already and no longer counts as due today. The one that
  // is done isn't overdue, though its time has passed.
  expect(queue("overdue")).toEqual(["due now"]);
});

// A deadline equal to now has expired. DOWNTIME gets a title that doesn't mention the deadline,
// even with the same time as the first case.
it.each([
  ["REPAIR_OVERDUE", "2026-10-21T10:00:00Z", "Срок ремонта сегодня"],
  ["REPAIR_OVERDUE", now, "Истёк срок ремонта"],
  ["DOWNTIME", "2026-10-21T10:00:00Z", "Машина стоит"],
] as const)("the title of %s with the deadline %s", (kind, deadlineAt, title) => {
  expect(fleetAttentionTitle({ kind, deadlineAt }, now)).toBe(title);
});

it("a running shift tells best where a machine is, then whatever is newer", () => {
  const seen = (id: string, at = now) => ({ site: { id, name: id }, at });
  const source = (...of: Parameters<typeof pickEquipmentLocation>) => pickEquipmentLocation(...of)?.source;
  const later = seen("b", "2026-10-20T11:00:00Z");
  // The open shift wins although the manual record is an hour newer.
  expect(source({ ...seen("a"), open: true }, later)).toBe("SHIFT_OPEN");
  expect(source({ ...later, open: false }, seen("a"))).toBe("SHIFT");
  // At equal times a closed shift gives way to the manual record.
  expect(source({ ...seen("a"), open: false }, seen("b"))).toBe("MANUAL");
  expect(source(null, null)).toBeUndefined();
});

it("groups the machines by site", () => {
  const on = (name: string) => ({
    location: { site: { id: name, name }, source: "SHIFT", at: now } as const,
  });
  const groups = groupByLocation([on("Яр"), {}, on("Бор"), on("Ель"), on("Бор"), on("Яр")]);
  // Larger groups come first. Бор precedes Яр at two machines each, though Яр comes first in the
  // input, and the machine without a location ends up last.
  expect(groups.map(({ site, machines }) => [site?.name, machines.length])).toEqual([
    ["Бор", 2],
    ["Яр", 2],
    ["Ель", 1],
    [undefined, 1],
  ]);
});

it.each([
  ["stopped", "стоит 21 сутки · в ремонте"],
  ["still works", "без работы 3 рабочих дня"],
  ["busy", undefined],
])("the state of a machine that is %s", (id, text) => {
  // "still works" is among the stopped with no downtime, so the search passes over it and finds
  // its 3 idle days. "busy" is in neither list and gets null, hence no text.
  const state = {
    stopped: [
      { id: "stopped", downtime: { days: 21, category: "REPAIR" as const } },
      { id: "still works", downtime: null },
    ],
    idle: [{ id: "still works", days: 3 }],
  };
  expect(fleetSiteState(id, state)?.text).toBe(text);
});

// The first has waited 25 hours, that is 1 day, 1 hour and 0 minutes, and the zero is shown. In
// the second the due time equals now and counts as expired. The third was created two hours after
// now, and its negative wait is raised to 0.
it.each([
  ["2026-10-19T09:00:00Z", null, "Ждёт подтверждения 1 дн. 1 ч 0 мин"],
  ["2026-10-20T08:30:00Z", now, "Ждёт подтверждения 1 ч 30 мин · срок истёк"],
  ["2026-10-20T12:00:00Z", "2026-10-20T12:30:00Z", "Ждёт подтверждения 0 мин"],
])("a handover of %s waits", (createdAt, ackDueAt, text) => {
  expect(fleetHandoverWaitingText({ createdAt, ackDueAt }, Date.parse(now))).toBe(text);
});

it("a new visit window is answered within a day, and before it begins", () => {
  const due = (startsAt: string, replyDueAt?: string) =>
    visitRescheduleReplyDue({ proposedAt: now, startsAt, replyDueAt });
  // The window begins 8 hours after the proposal, sooner than a day, so its start is the limit.
  expect(due("2026-10-20T18:00:00Z")).toBe("2026-10-20T18:00:00.000Z");
  expect(due("2026-10-23T10:00:00Z")).toBe("2026-10-21T10:00:00.000Z");
  // A given replyDueAt wins over both limits and comes back as it was written, without the
  // milliseconds that toISOString adds.
  expect(due("2026-10-23T10:00:00Z", "2026-10-22T00:00:00Z")).toBe("2026-10-22T00:00:00Z");
});

it.each([
  [1.5, "Позже на 1 ч 30 мин"],
  [-26, "Раньше на 1 дн. 2 ч"],
  [49.25, "Позже на 2 дн. 1 ч 15 мин"],
  [0.004, "Итоговый срок совпал с первым"],
])("a deadline moved by %d hours", (hours, text) => {
  expect(fleetDeadlineShiftText(hours)).toBe(text);
});

it.each([
  ["Течь ГИДРОЦИЛИНДРА стрелы", "leak movement load"],
  ["Двигатель глохнет, стартер новый", "start indicators noise"],
  ["Рывки коробки передач", "drive noise"],
  ["Генератор", "function indicators"],
  [undefined, "symptom working"],
])("the check after the repair of %j", (fault, steps) => {
  // Joining the ids checks their order and number as well. A repair without a described fault
  // still gets two steps.
  expect(
    repairCheckSteps(fault)
      .map(({ id }) => id)
      .join(" "),
  ).toBe(steps);
});

it("a repair is checked within a day of the later moment", () => {
  // The first moment is an hour after now, so the 24 hours run from it.
  const deadline = repairCheckDeadline("2026-10-20T11:00:00Z", now);
  expect(deadline.toISOString()).toBe("2026-10-21T11:00:00.000Z");
});
