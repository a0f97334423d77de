/*
 * Checks the rules of agreements on plain data, without rendering a screen: the ranges for typed
 * numbers, the lines of a budget, and which agreements can take a request. Base records hold the
 * quiet defaults, and each case overrides just the fields it is about.
 */
import { expect, test } from "vitest";
import { numberError } from "@/model/text/decimals";
import type { Agreement, AgreementBudget } from "./agreementRecords";
import {
  agreementBudgetLabels,
  agreementTerms,
  BUDGET_LIMITS,
  openForRequests,
  REPAIR_HOURS_LIMITS,
} from "./agreementRules";

/**
 * Formatted numbers contain no-break spaces. They are turned into ordinary ones, so that the
 * expected texts can be typed and read normally.
 */
const plain = (text: string) => text.replace(/\u00A0/g, " ");

// Each upper bound is tried exactly and one above: 8760 hours pass and 8761 don't. Zero is a valid
// budget but not a valid number of repair hours.
test.each([
  ["500 000,5", BUDGET_LIMITS, undefined],
  ["0", BUDGET_LIMITS, undefined],
  ["100000000000", BUDGET_LIMITS, undefined],
  ["100000000001", BUDGET_LIMITS, "Не больше 100 000 000 000"],
  ["8760", REPAIR_HOURS_LIMITS, undefined],
  ["8761", REPAIR_HOURS_LIMITS, "Не больше 8 760"],
  ["0", REPAIR_HOURS_LIMITS, "Больше нуля"],
])("%j within %j", (typed, limits, error) => {
  expect(plain(numberError(typed, limits) ?? "")).toBe(error ?? "");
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
  // Lines that don't apply are left in the result as falsy entries, hence the filter. The trip
  // through JSON lets `plain` reach the texts inside line objects too.
  const shown = agreementBudgetLabels({ ...budget, ...more }).filter(Boolean);
  expect(JSON.parse(plain(JSON.stringify(shown)))).toEqual(lines);
});

/**
 * The cast permits an incomplete record: an empty object will do as the contractor, because the
 * filter only asks whether there is one.
 */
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

// Each of the last three records breaks one condition, so only the first is left. With no number,
// rate or hours its terms are an empty string.
test("requests go to contractors of the platform whose agreement is in force", () => {
  const all = [{}, { contractor: null }, { isActive: false }, { expired: true }].map(agreement);
  expect(openForRequests(all)).toEqual([all[0]]);
  expect(agreementTerms(all[0]!)).toBe("");
  const full = agreement({ number: "12/26", laborRate: 2600, responseHours: 8 });
  expect(plain(agreementTerms(full))).toBe("№ 12/26 · 2 600 ₽/ч · выезд за 8 ч");
});
