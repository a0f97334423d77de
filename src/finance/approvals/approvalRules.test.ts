/*
 * Checks how typed schedule texts become a body or are refused, what each filter lets through, how
 * an overdue revision reads, and which roles may use the queue. Records cast to their types hold
 * only the fields that matter to the case, so a rule that starts to read another field may need
 * them widened.
 */
import { expect, test } from "vitest";
import { canUseApprovalQueue } from "@/finance/roleGates";
import type { ApprovalItem, ApprovalQueue, WaitingRevision } from "./approvalRecords";
import { filteredQueue, revisionLines, scheduleBody } from "./approvalRules";

const waiting = { waitingSince: "2026-03-01T09:00:00.000Z" };
const id = "6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c3d";
/**
 * The form with every field blank; the rows below override only what they are about.
 */
const nobody = { deadline: "", delegate: "", from: "", through: "" };

// The last two rows fix the bound of the deputy's time: 10 to 10 March passes as a single day, 10
// to 9 March is refused.
test.each([
  ["nothing typed takes deadline and deputy away", nobody, { deadline: null, delegate: null }],
  ["a day that does not exist", { ...nobody, deadline: "2026-02-30" }, undefined],
  ["a day without its zeros", { ...nobody, deadline: "2026-3-1" }, undefined],
  [
    "a deputy for one day",
    { ...nobody, delegate: id, from: "2026-03-10", through: "2026-03-10" },
    { deadline: null, delegate: { id, from: "2026-03-10", through: "2026-03-10" } },
  ],
  [
    "a time that ends before it begins",
    { ...nobody, delegate: id, from: "2026-03-10", through: "2026-03-09" },
    undefined,
  ],
])("%s", (_, typed, body) => {
  // `body &&` leaves undefined as it is, so a refused row expects no body at all, and an accepted
  // one also expects the waiting moment as `sourceAt`.
  expect(scheduleBody(waiting, typed)).toEqual(body && { ...body, sourceAt: waiting.waitingSince });
});

test("a filter shows acts or decisions of its kind", () => {
  const queue = {
    items: [{ kind: "ACT" }, { kind: "PARTS" }] as ApprovalItem[],
    actRevisions: [{ id: "1" }] as WaitingRevision[],
  } as ApprovalQueue;
  // Gives decisions first and revisions second: PARTS expects [1, 0] because revisions are dropped
  // for any single kind of decision.
  const counts = (filter: Parameters<typeof filteredQueue>[1]) => {
    const { items, revisions } = filteredQueue(queue, filter);
    return [items.length, revisions.length];
  };
  expect([counts("ALL"), counts("REVISION"), counts("PARTS")]).toEqual([
    [2, 1],
    [0, 1],
    [1, 0],
  ]);
});

test("an own revision waits for the customer, and tells when his time is over", () => {
  const revision = { outbound: true, dueOn: "2026-03-10", overdue: true } as WaitingRevision;
  // Lines are partly strings and partly objects; as one JSON text they can be searched without
  // fixing which line holds the words.
  const text = JSON.stringify(revisionLines(revision));
  expect(text).toMatch("Ждёт заказчика");
  expect(text).toMatch("Срок истёк 10.03.2026");
});

test.each([
  ["DISPATCHER", "SERVICE_CENTER", true],
  ["ENGINEER", "SERVICE_CENTER", false],
] as const)("a %s of a %s decides: %s", (role, mode, may) => {
  expect(canUseApprovalQueue(role, mode)).toBe(may);
});
