/*
 * Checks the settlement and follow-up rules as plain functions, without rendering anything. The
 * tables pair a state or typed texts with the actions offered or the fields sent, where null
 * stands for a form that can't be sent yet. The helper and the fixtures give a valid base, and
 * each case changes just what it is about.
 */
import { expect, test } from "vitest";
import type { SupplierReturnSettlement, SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { followUpBody, followUpSteps } from "./followUpRules";
import { progressLines, settlementFields, settlementSteps } from "./settlementRules";

/**
 * An open refund with a promised day but no promised sum; the cases override single fields.
 */
const settlement = (more: Partial<SupplierReturnSettlement> = {}): SupplierReturnSettlement => ({
  outcome: "REFUND",
  dueOn: "2026-05-20",
  completedOn: null,
  note: null,
  ...more,
});

// A promised sum swaps COMPLETE for INSTALLMENT, and a settlement without a day has nothing to
// reschedule. The late case therefore offers ESCALATE but not RESCHEDULE.
test.each([
  ["none", undefined, ["PLAN"]],
  ["nothing promised", settlement(), ["PLAN", "RESCHEDULE", "COMPLETE"]],
  ["a sum promised", settlement({ promised: 1500 }), ["PLAN", "RESCHEDULE", "INSTALLMENT"]],
  ["late", settlement({ dueOn: null, canEscalate: true }), ["PLAN", "ESCALATE", "COMPLETE"]],
  ["refused", settlement({ outcome: "REFUSED" }), []],
  ["done", settlement({ completedOn: "2026-05-19" }), []],
])("what can be recorded for a settlement: %s", (_, known, actions) => {
  expect(settlementSteps(known).map(({ action }) => action)).toEqual(actions);
});

/**
 * Amounts and days are as a user types them, with a comma and day first; the expected fields hold
 * the day as 2026-05-20.
 */
const typed = { outcome: "REFUND", dueOn: "20.05.2026", amount: "1500,5", text: "Пришло на счёт" };
const came = { completedOn: "2026-05-20", note: "Пришло на счёт" };
// The amounts probe the limits: a space between digits is dropped, while zero, a third decimal and
// an eleventh digit each give null. A refusal goes through with a blank day, and the amount still
// in the form is not sent.
test.each([
  ["PLAN", {}, false, { outcome: "REFUND", dueOn: "2026-05-20", promised: "1500,5" }],
  ["PLAN", { amount: "7 900" }, false, { outcome: "REFUND", dueOn: "2026-05-20", promised: "7900" }],
  ["PLAN", { outcome: "REFUSED", dueOn: "" }, false, { outcome: "REFUSED" }],
  ["PLAN", { amount: "0" }, false, null],
  ["PLAN", { amount: "1.234" }, false, null],
  ["PLAN", { amount: "12345678901" }, false, null],
  ["PLAN", { dueOn: "" }, false, null],
  ["ESCALATE", { dueOn: "" }, false, { reason: "Пришло на счёт" }],
  ["RESCHEDULE", {}, false, { dueOn: "2026-05-20", reason: "Пришло на счёт" }],
  ["COMPLETE", {}, false, null],
  ["COMPLETE", {}, true, came],
  ["INSTALLMENT", {}, false, null],
  ["INSTALLMENT", {}, true, { ...came, amount: "1500,5" }],
] as const)("%s with %j, a paper: %s", (action, more, hasFile, fields) => {
  // A null expectation stays null here; otherwise the action is added to the fields that the row
  // lists.
  const sent = settlementFields(action, { ...typed, ...more }, settlement(), hasFile);
  expect(sent).toEqual(fields && { action, ...fields });
});

test("parts that came instead need no paper", () => {
  // The typed outcome is still REFUND, so this also shows that the recorded outcome decides
  // whether a paper is needed.
  const replacement = settlement({ outcome: "REPLACEMENT" });
  expect(settlementFields("COMPLETE", typed, replacement, false)).toMatchObject(came);
});

test("a manager sees every move of the promised day, others the last one", () => {
  const at = "2026-05-12T08:30:00Z";
  // Oldest first, as progressLines takes the last entry for the latest move.
  const changes = [
    { from: "2026-05-01", to: "2026-05-10", reason: "Нет машины", at },
    { from: "2026-05-10", to: "2026-05-20", reason: "Нет детали", at },
  ];
  const escalation = { at, by: "manager", missedDueOn: "2026-05-20", reason: "Молчат" };
  const late = settlement({ changes, promised: 2, overdue: true });
  expect(progressLines(late)).toEqual([
    "Срок перенесён с 10.05.2026 на 20.05.2026 · Нет детали",
    "Обещано · 2 ₽ · Получено · 0 ₽ · Просроченный остаток · 0 ₽",
  ]);
  // With an escalation both moves are listed, and the line about the promise makes three.
  expect(progressLines({ ...late, escalation })).toHaveLength(3);
});

const MANAGER = { userId: "manager", isManager: true };
const OWN = { userId: "anna", isManager: false };
const OTHER = { userId: "oleg", isManager: false };
const task = {
  assigneeId: "anna",
  dueOn: "2026-05-20",
  decision: "Позвонить",
  assignedAt: "2026-05-12T08:30:00Z",
  overdue: false,
};
/**
 * Has a result but no approvedAt, so it is waiting for the manager.
 */
const done = { ...task, completedAt: "2026-05-13T08:30:00Z" };

test.each([
  ["no task", MANAGER, undefined, ["ASSIGN"]],
  ["a task", MANAGER, task, ["ASSIGN", "DONE"]],
  ["a task", OWN, task, ["DONE"]],
  ["a task", OTHER, task, []],
  ["a result", MANAGER, done, ["APPROVE", "REWORK"]],
  ["a result", OWN, done, []],
  ["an accepted result", MANAGER, { ...done, approvedAt: done.completedAt }, []],
])("with %s %j can do", (_, viewer, followUp, actions) => {
  const shipment = { version: "1", settlement: settlement({ followUp }) } as SupplierReturnShipment;
  expect(followUpSteps(shipment, viewer).map(({ action }) => action)).toEqual(actions);
  // Each viewer is tried again without a version, which must take away whatever the row allowed.
  expect(followUpSteps({ ...shipment, version: undefined }, viewer)).toEqual([]);
});

test("an instruction needs somebody, a day and a text", () => {
  // Valid for ASSIGN as it stands. The checks then take away the person, the year of the day and
  // the whole day; DONE alone does without a day.
  const texts = { assigneeId: "anna", dueOn: "20.05.2026", text: "Позвонить" };
  expect(followUpBody("ASSIGN", texts)).toMatchObject({ assigneeId: "anna", dueOn: "2026-05-20" });
  expect(followUpBody("ASSIGN", { ...texts, assigneeId: "" })).toBeNull();
  expect(followUpBody("REWORK", { ...texts, dueOn: "20.05" })).toBeNull();
  expect(followUpBody("DONE", { ...texts, dueOn: "" })).toEqual({ action: "DONE", result: "Позвонить" });
});
