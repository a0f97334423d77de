import { expect, test } from "vitest";
import type { Agreement, AgreementBudget } from "./agreementRecords";
import {
  agreementBudgetLabels,
  agreementTerms,
  openForRequests,
  readLimit,
  readRepairHours,
} from "./agreementRules";

const plain = (text: string) => text.replace(/\u00A0/g, " ");

test.each([
  ["", null],
  ["500 000,5", 500_000.5],
  ["0", 0],
  ["100000000000", 100_000_000_000],
  ["100000000000,01", undefined],
  ["1,005", undefined],
  ["-1", undefined],
])("the limit %j is read as %j", (typed, limit) => {
  expect(readLimit(typed)).toBe(limit);
});

test.each([
  ["", null],
  ["8760", 8760],
  ["8761", undefined],
  ["0", undefined],
  ["1,5", undefined],
])("the hours %j are read as %j", (typed, hours) => {
  expect(readRepairHours(typed)).toBe(hours);
});

const budget: AgreementBudget = {
  limit: null,
  accepted: 5,
  openCommitted: 0,
  remaining: null,
  openUnpriced: 0,
};

test.each<[Partial<AgreementBudget>, unknown[]]>([
  [{}, ["Лимит не задан", "Принято 5 ₽", "Согласовано в открытых заявках 0 ₽"]],
  [
    { limit: 100, remaining: -20, openUnpriced: 2 },
    [
      "Лимит 100 ₽",
      "Принято 5 ₽",
      "Согласовано в открытых заявках 0 ₽",
      { text: "Превышение 20 ₽", tone: "crit" },
      "Открытых заявок без суммы: 2",
    ],
  ],
])("the budget with %o", (more, lines) => {
  const shown = agreementBudgetLabels({ ...budget, ...more }).filter(Boolean);
  expect(JSON.parse(plain(JSON.stringify(shown)))).toEqual(lines);
});

const agreement = (more: object) =>
  ({
    isActive: true,
    expired: false,
    contractor: {},
    number: null,
    laborRate: null,
    responseHours: null,
    ...more,
  }) as Agreement;

test("requests go to contractors of the platform whose agreement is in force", () => {
  const all = [{}, { contractor: null }, { isActive: false }, { expired: true }].map(agreement);
  expect(openForRequests(all)).toEqual([all[0]]);
  expect(agreementTerms(all[0]!)).toBe("");
  const full = agreement({ number: "12/26", laborRate: 2600, responseHours: 8 });
  expect(plain(agreementTerms(full))).toBe("№ 12/26 · 2 600 ₽/ч · выезд за 8 ч");
});
