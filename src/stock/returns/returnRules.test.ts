import { expect, test } from "vitest";
import type { SupplierReturnShipment } from "@/model/parts/supplierReturns";
import { disputeFields, disputeSteps, disputeTexts, shipmentLines } from "./returnRules";

const dispute = { quantity: 2, reason: "Потерялись", dueOn: "2026-05-20" };
const resolved = { ...dispute, resolvedAt: "2026-05-21T08:00:00Z", resolution: "Заменят" };
const shipment = (more: Partial<SupplierReturnShipment> = {}): SupplierReturnShipment => ({
  operationId: "op",
  shipmentNumber: null,
  sentAt: "2026-05-12T08:30:00Z",
  sent: 10,
  accepted: 7,
  ...more,
});

test.each([
  ["no dispute", {}, 3, ["Зафиксировать расхождение"]],
  ["an open one", { dispute }, 1, ["Уточнить спор", "Закрыть спор"]],
  ["a resolved one", { dispute: resolved }, 3, ["Зафиксировать расхождение"]],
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
  expect(disputeTexts("OPEN", shipment({ sent: 7.3, dispute: resolved }))).toEqual({
    quantity: "0,3",
    dueOn: "",
    reason: "",
  });
  expect(disputeTexts("RESOLVE", shipment({ dispute })).reason).toBe("");
});

const typed = { quantity: "0", dueOn: "20.05.2026", reason: "Нет двух" };
test.each([
  ["OPEN", typed, { action: "OPEN", quantity: "0", dueOn: "2026-05-20", reason: "Нет двух" }],
  ["OPEN", { ...typed, quantity: " " }, null],
  ["OPEN", { ...typed, dueOn: "31.02.2026" }, null],
  ["OPEN", { ...typed, reason: "ой " }, null],
  ["RESOLVE", { ...typed, dueOn: "" }, { action: "RESOLVE", reason: "Нет двух" }],
] as const)("%s with %j", (action, texts, fields) => {
  expect(disputeFields(action, texts)).toEqual(fields);
});
