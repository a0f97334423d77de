/*
 * Checks the register's rules without a screen: how documents are sorted into a package, how a
 * difference of totals is written, and what the query, archive and review schemas let through.
 */
import { expect, test } from "vitest";
import { canReviewDealDocuments } from "@/finance/roleGates";
import {
  dealRegisterArchiveSchema,
  dealRegisterQuerySchema,
  documentReviewSchema,
} from "@/model/finance/dealRegister";
import type { DealDocument, DealRegisterItem } from "./registerRecords";
import { comparisonLines, packageOf } from "./registerRules";

const version = "a".repeat(64);
/**
 * Ends in two padded digits, so numbers up to 99 give distinct ids of equal length.
 */
const id = (n: number) => `6f1f6d0e-4c43-4b0e-9d53-0a2f4a1b2c${String(n).padStart(2, "0")}`;

test("a package knows what to hand over, to correct and to accept", () => {
  // The changed "b" belongs to two lists. The returned "c" falls out of all of them for want of a
  // version, and "e" can't be accepted without a time of handoff.
  const documents = [
    { key: "a", version, handoff: "PENDING" },
    { key: "b", version, handoff: "CHANGED" },
    { key: "c", version: null, handoff: "RETURNED" },
    { key: "d", version, handoff: "HANDED", handedAt: "2026-03-01T09:00:00Z" },
    { key: "e", version, handoff: "HANDED", handedAt: null },
  ] as DealDocument[];
  const { toHandOver, corrections, toAccept } = packageOf([{ id: id(1), documents } as DealRegisterItem]);
  const keys = (all: { key: string }[]) => all.map(({ key }) => key).join("");
  expect([keys(toHandOver), keys(corrections), keys(toAccept)]).toEqual(["ab", "b", "d"]);
});

test("equal totals differ by nothing", () => {
  // One act on both sides gives a difference of zero, which takes the plus sign; the space before
  // the rouble sign is a non-breaking one.
  const act = { total: 100, href: "", label: "" };
  expect(comparisonLines({ previous: act, current: act, lines: [] })[1]).toBe("Разница · +0\u00A0₽");
});

// Only the first passes: the others lack the leading zero, name a thirteenth month or lie in a
// year outside the accepted range.
test.each(["2026-01", "2026-1", "1999-12", "2026-13", "2100-01"])("the month %s", (month) => {
  expect(dealRegisterQuerySchema.safeParse({ month }).success).toBe(month === "2026-01");
});

test("an archive takes twenty requests, each once", () => {
  const read = (ids: string[]) =>
    dealRegisterArchiveSchema.safeParse({ month: "2026-01", ids: ids.join(",") }).data?.ids.length;
  const twenty = Array.from({ length: 20 }, (_, n) => id(n));
  // A repeated id counts once. The twenty-first request and an empty id fail the whole query, so
  // there is no data to measure.
  expect([read([id(1), id(1)]), read(twenty), read([...twenty, id(20)]), read([id(1), ""])]).toEqual([
    1,
    20,
    undefined,
    undefined,
  ]);
});

test("accounting returns one document at a time, and says why", () => {
  const document = { requestId: id(1), key: "act", version, handedAt: "2026-03-01T09:00:00Z" };
  const isRight = (decision: string, count: number, note?: string) =>
    documentReviewSchema.safeParse({
      month: "2026-01",
      decision,
      note,
      documents: Array(count).fill(document),
    }).success;
  // A return fails with a blank note or with two documents; acceptance needs no note and takes up
  // to 60.
  expect([
    isRight("RETURNED", 1, "  "),
    isRight("RETURNED", 2, "нет"),
    isRight("RETURNED", 1, "нет"),
  ]).toEqual([false, false, true]);
  expect([isRight("ACCEPTED", 60), isRight("ACCEPTED", 61)]).toEqual([true, false]);
  expect(canReviewDealDocuments("DISPATCHER", "SERVICE_CENTER")).toBe(false);
});
