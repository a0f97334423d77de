/*
 * Checks the matching of parts and the split of the agreed price on small made-up additions and
 * parts. The two builders fill in what a case doesn't care about, so the tables show just the
 * fields that decide the outcome.
 */
import { expect, test } from "vitest";
import type { Addition } from "@/model/requests/additions";
import { samePart } from "@/model/requests/samePart";
import { reconcileExchangeAct } from "./reconcileAct";

const part = (id: string, quantity = 1, more = {}) => ({
  id,
  name: "Рукав",
  article: null,
  partId: null,
  quantity,
  ...more,
});
/**
 * The part line spells the name in lower case with spaces around it, so the reconciliation works
 * only if names match regardless of both.
 */
const addition = (id: string, status: string, quantity: number, total: number | null = 1000) =>
  ({ id, status, total, lines: [{ kind: "WORK" }, { kind: "PART", name: " рукав ", quantity }] }) as Addition;

test.each([
  [{ partId: "a", article: "1" }, { partId: "b", article: "1" }, false],
  [{ partId: "a", article: "R 1" }, { article: "r  1" }, true],
  [{ article: "R-1" }, { article: "R-2" }, false],
  [{ article: "R-1" }, {}, true],
  [{ name: "Хомут" }, {}, false],
])("%j and %j are the same part: %s", (one, other, expected) => {
  expect(samePart(part("1", 1, one), part("2", 1, other))).toBe(expected);
});

test("approved additions pay for parts in turn; the rest is in the price or open", () => {
  // The 1.5 from a1 covers part 1 whole and half of part 2. Because a2 has no total, its 9 pieces
  // pay for nothing, or part 3 would come out approved.
  const additions = [
    addition("a1", "APPROVED", 1.5, 1000.1),
    addition("a2", "APPROVED", 9, null),
    addition("a3", "PENDING", 1),
  ];
  const parts = [part("1"), part("2"), part("3"), part("4", 0)];
  const result = reconcileExchangeAct(900, parts, additions, ["2"]);
  // 900 less the 1000.1 of extras leaves −100.1, so the base may go below zero.
  expect(result).toMatchObject({ base: -100.1, extras: 1000.1, total: 900 });
  expect(result.parts).toMatchObject([
    { status: "APPROVED", remainingQuantity: 0, approvedAdditionIds: ["a1"] },
    { status: "INCLUDED", remainingQuantity: 0.5, approvedAdditionIds: ["a1"], pendingAdditionId: undefined },
    { status: "UNRECONCILED", remainingQuantity: 1, pendingAdditionId: "a3" },
    { status: "APPROVED" },
  ]);
});
