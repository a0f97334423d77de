/*
 * Checks the lot rules as plain functions, without drawing anything. Every case starts from the
 * lot built below and overrides only the fields it is about. Covered are the open decisions, the
 * body of a decision, the texts of lots and tasks, and the way a sent decision is recognised.
 */
import { expect, test } from "vitest";
import type { StockLot } from "@/model/parts/stockLots";
import {
  decisionBody,
  isChangedSo,
  lotLines,
  nextSteps,
  openDecisions,
  planTexts,
  taskLines,
} from "./lotRules";

const AT = "2026-05-12T08:30:00Z";
/**
 * Blocked, with 2.5 in one warehouse and no decision yet. `quarantine: null` still means in
 * quarantine; only undefined takes the lot out of it.
 */
const lot = (more: Partial<StockLot> = {}): StockLot => ({
  id: "lot",
  code: "А1",
  part: { article: "РВД-16", name: "Рукав", unit: "шт" },
  blockedAt: AT,
  blockReason: "Трещина",
  balances: [{ warehouseId: "w", warehouseName: "Склад", quantity: 2.5 }],
  installations: [],
  quarantine: null,
  ...more,
});
const sentToRepair = { action: "SEND_REPAIR", reason: "Заменить обжим", at: AT } as const;
/**
 * Differs from the balance of 2.5 on purpose of the cases: where progress is given, its 5 is what
 * counts.
 */
const progress = { remaining: 5, inRepair: 2, events: [] };

// With everything in repair, 2.5 − 2.5 leaves 0 to send, so SEND_REPAIR drops out. With a part in
// repair, 5 − 2 leaves 3, so all four stay.
test.each([
  ["before any decision", {}, ["RETURN_SUPPLIER", "SEND_REPAIR", "WRITE_OFF"]],
  ["all of it in repair", { quarantine: sentToRepair }, ["RESTORE", "RETURN_SUPPLIER", "WRITE_OFF"]],
  [
    "a part of it in repair",
    { quarantineProgress: progress },
    ["RESTORE", "RETURN_SUPPLIER", "SEND_REPAIR", "WRITE_OFF"],
  ],
  ["nothing left", { balances: [] }, []],
  ["issue allowed", { blockedAt: null }, []],
  ["not in quarantine", { quarantine: undefined }, []],
])("what can be decided: %s", (_, more, actions) => {
  expect(openDecisions(lot(more))).toEqual(actions);
});

// The limit is 2.5: the limit itself passes, 2.6 doesn't. " аб " is four characters long but has
// only two letters, so spaces don't help a reason.
test.each([
  ["2,5", "Трещина", 2.5],
  ["2.6", "Трещина", undefined],
  ["0", "Трещина", undefined],
  ["", "Трещина", undefined],
  ["1", " аб ", undefined],
])("a decision on %j because of %j", (quantity, reason, sent) => {
  expect(decisionBody("WRITE_OFF", 2.5, { quantity, reason })).toEqual(
    sent ? { action: "WRITE_OFF", quantity: sent, reason } : null,
  );
});

test("a lot tells what happened to it", () => {
  const event = { ...sentToRepair, quantity: 2 };
  const lines = lotLines(
    lot({ quarantine: sentToRepair, quarantineProgress: { ...progress, events: [event] } }),
  );
  // A line can be an object or a plain string, so both are brought down to their text.
  expect(lines.map((line) => (typeof line === "object" ? line?.text : line))).toEqual([
    "РВД-16 · Рукав · А1",
    "Выдача заблокирована · Трещина",
    "На восстановлении · Заменить обжим",
    "Осталось в карантине · 5 шт · На восстановлении 2",
    "На восстановлении · 2 шт · Заменить обжим",
  ]);
});

test("a task whose owner has left asks for another one", () => {
  const task = {
    step: "DECIDE",
    dueOn: "2026-05-01",
    overdue: true,
    ownerId: "gone",
    requestId: null,
  } as const;
  expect(taskLines(task, [])).toEqual([
    { text: "Принять решение · до 01.05.2026 · просрочено", tone: "crit" },
    "Ответственного нужно заменить",
    false,
  ]);
  // The missing owner becomes an empty choice, while the date and step are kept.
  expect(planTexts(task, [])).toEqual({ ownerId: "", dueOn: "01.05.2026", step: "DECIDE" });
});

test("parts are inspected again only after a repair", () => {
  const steps = (more: Partial<StockLot>) => nextSteps(lot(more)).map(({ value }) => value);
  expect(steps({})).toEqual(["DECIDE", "RETURN_SUPPLIER"]);
  expect(steps({ quarantineProgress: progress })).toContain("REINSPECT");
});

// The first reason is typed with spaces around it and must still match the trimmed one in the
// event.
test.each([
  ["as typed", { quantity: 2, reason: " Трещина " }, true],
  ["of another quantity", { quantity: 1, reason: "Трещина" }, false],
])("a decision %s is told from the same one before it", (_, typed, isThere) => {
  const event = { action: "WRITE_OFF", reason: "Трещина", at: AT, quantity: 2 } as const;
  const decided = (times: number) =>
    lot({ quarantineProgress: { ...progress, events: Array(times).fill(event) } });
  const body = { action: "WRITE_OFF", ...typed } as const;
  expect(isChangedSo(decided(2), decided(1), body)).toBe(isThere);
  // The same decision was already there before the press, so finding it again proves nothing; the
  // count has to grow.
  expect(isChangedSo(decided(1), decided(1), body)).toBe(false);
});
