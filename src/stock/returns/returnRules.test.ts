/*
 * Pins down the rules for supplier returns: what is still awaited and which steps are offered,
 * what a dispute form begins with and sends, and when a sent change counts as arrived. Cases vary
 * a basic shipment of 10 sent and 7 accepted through overrides.
 */
import { expect, test } from "vitest";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { disputeFields, disputeSteps, disputeTexts, isChangedSo, shipmentLines } from "./returnRules";

const dispute = { quantity: 2, reason: "Потерялись", dueOn: "2026-05-20" };
/**
 * It keeps the quantity of 2, so a case with it shows that a resolved dispute is no longer
 * subtracted from what is awaited.
 */
const resolved = { ...dispute, resolvedAt: "2026-05-21T08:00:00Z", resolution: "Заменят" };
const shipment = (more: Partial<SupplierReturnShipment> = {}): SupplierReturnShipment => ({
  operationId: "op",
  shipmentNumber: null,
  sentAt: "2026-05-12T08:30:00Z",
  sent: 10,
  accepted: 7,
  ...more,
});

// Awaited is 10 - 7 = 3, or 1 when 2 are in an open dispute. With all 10 accepted and 2 still
// disputed the sum is -2, shown as 0, and closing is the one step left.
test.each([
  ["no dispute", {}, 3, ["Зафиксировать расхождение"]],
  ["an open one", { dispute }, 1, ["Уточнить спор", "Закрыть спор"]],
  ["a resolved one", { dispute: resolved }, 3, ["Зафиксировать расхождение"]],
  ["an open one about what was accepted after all", { accepted: 10, dispute }, 0, ["Закрыть спор"]],
  ["all accepted", { accepted: 10 }, 0, []],
])("with %s", (_, more, waiting, steps) => {
  expect(shipmentLines(shipment(more), "шт")[1]).toBe(
    `Отправлено 10 · принято ${more && "accepted" in more ? 10 : 7} · ждём подтверждения ${waiting} шт`,
  );
  expect(disputeSteps(shipment(more)).map(({ title }) => title)).toEqual(steps);
});

test("an open dispute is refined, a new one begins with all that is missing", () => {
  expect(disputeTexts("OPEN", shipment({ dispute }))).toEqual({
    quantity: "2",
    dueOn: "20.05.2026",
    reason: "Потерялись",
  });
  // In floating point 7.3 - 7 comes out slightly under 0.3, so "0,3" depends on rounding. The
  // resolved dispute passes on neither its day nor its reason.
  expect(disputeTexts("OPEN", shipment({ sent: 7.3, dispute: resolved }))).toEqual({
    quantity: "0,3",
    dueOn: "",
    reason: "",
  });
  // Closing asks how the dispute ended, so the reason it was opened with must not be offered as
  // the answer.
  expect(disputeTexts("RESOLVE", shipment({ dispute })).reason).toBe("");
});

const typed = { quantity: "2", dueOn: "20.05.2026", reason: "Нет двух" };
// The grouping space is dropped from the number, 8001 is over the 8000 sent, 31 February is no
// day, and "ой " is too short once trimmed. RESOLVE passes with an empty day and sends no
// quantity.
test.each([
  ["OPEN", typed, { action: "OPEN", quantity: "2", dueOn: "2026-05-20", reason: "Нет двух" }],
  [
    "OPEN",
    { ...typed, quantity: "7 900,5" },
    { action: "OPEN", quantity: "7900,5", dueOn: "2026-05-20", reason: "Нет двух" },
  ],
  ["OPEN", { ...typed, quantity: " " }, null],
  ["OPEN", { ...typed, quantity: "0" }, null],
  ["OPEN", { ...typed, quantity: "8001" }, null],
  ["OPEN", { ...typed, dueOn: "31.02.2026" }, null],
  ["OPEN", { ...typed, reason: "ой " }, null],
  ["RESOLVE", { ...typed, dueOn: "" }, { action: "RESOLVE", reason: "Нет двух" }],
] as const)("%s with %j", (action, texts, fields) => {
  expect(disputeFields(action, { sent: 8000 }, texts)).toEqual(fields);
});

const task = { assigneeId: "u", decision: "Претензия", assignedAt: "", overdue: false, dueOn: "2026-06-01" };
const settlement = {
  outcome: "REFUND",
  dueOn: "2026-06-10",
  completedOn: null,
  note: null,
  promised: 1500.5,
  installments: [{ id: "i", completedOn: "2026-06-09", amount: 500, note: "Пришло" }],
  changes: [{ from: "2026-06-01", to: "2026-06-10", reason: "Просят ещё", at: "" }],
  followUp: task,
} as const;
// Numbers match by value, so "2,0" finds 2, and sent text is trimmed first. RESOLVE fails because
// the dispute has no resolution yet. APPROVE sends no other field that could disagree, so it fails
// just because the task has no approvedAt.
test.each([
  [{ shipmentNumber: " ТК-7 ", accepted: "7" }, true],
  [{ shipmentNumber: "ТК-7", accepted: "6" }, false],
  [{ action: "OPEN", quantity: "2,0", dueOn: "2026-05-20", reason: "Потерялись" }, true],
  [{ action: "RESOLVE", reason: "Вернут" }, false],
  [{ action: "PLAN", outcome: "REFUND", dueOn: "2026-06-10", promised: "1500,5" }, true],
  [{ action: "RESCHEDULE", dueOn: "2026-06-10", reason: "Просят ещё" }, true],
  [{ action: "INSTALLMENT", completedOn: "2026-06-09", note: "Пришло", amount: "500" }, true],
  [{ action: "INSTALLMENT", completedOn: "2026-06-09", note: "Пришло", amount: "600" }, false],
  [{ action: "ASSIGN", assigneeId: "u", dueOn: "2026-06-01", decision: "Претензия" }, true],
  [{ action: "APPROVE" }, false],
])("whether %j has reached the shipment", (sent, isThere) => {
  // The spreads turn the arrays that "as const" made readonly into mutable ones.
  const more = {
    shipmentNumber: "ТК-7",
    dispute,
    settlement: {
      ...settlement,
      changes: [...settlement.changes],
      installments: [...settlement.installments],
    },
  };
  const now = shipment({ ...more, version: "2" });
  expect(isChangedSo(now, shipment({ version: "1" }), sent)).toBe(isThere);
  // With an unchanged version even matching fields don't count, as they may have been there before
  // the press.
  expect(isChangedSo(now, now, sent)).toBe(false);
});
