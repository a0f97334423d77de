/*
 * Checks the rules about money in deals: when a payout is due, when an unpaid prepayment or a debt
 * stops a step, and which requisites hold a payout back. Dates are plain ISO days and the calendar
 * is passed in, so the results don't depend on the day of the run.
 */
import { expect, test } from "vitest";
import {
  PAYMENT_RECIPIENT_DEFAULTS,
  paymentEnableMissing,
  payoutBlockReasons,
  payoutDueDate,
} from "./payouts";
import { PLATFORM_OPERATOR } from "./platformOperator";
import { creditBlockReason, prepaymentBlockReason, prepaymentExpired } from "./prepayments";

/**
 * No exceptions in either direction, so only weekends are days off.
 */
const calendar = { workdays: new Set<string>(), daysOff: new Set<string>() };

test("a payout goes out two working days after the acceptance, and never before the money came", () => {
  // 7 March 2025 is a Friday, so two working days later is Tuesday the 11th. In the next case the
  // money comes on the 14th, and the later date wins.
  expect(payoutDueDate("2025-03-07", null, undefined, calendar)).toBe("2025-03-11");
  expect(payoutDueDate("2025-03-07", "2025-03-14", undefined, calendar)).toBe("2025-03-14");
});

test("a prepayment holds the work back until it is paid, for two working days", () => {
  const invoice = { kind: "PREPAYMENT", status: "ISSUED", dueDate: "2025-03-11" } as const;
  expect(prepaymentBlockReason("ACCEPT", invoice)).toMatch("счёт до 11.03.2025");
  // Only accepting the work is held back by the unpaid invoice, not completing it.
  expect(prepaymentBlockReason("COMPLETE", invoice)).toBeNull();
  expect(prepaymentBlockReason("ACCEPT", { ...invoice, status: "PAID" })).toBeNull();
  expect(prepaymentBlockReason("ACCEPT", { ...invoice, kind: "ACT" })).toBeNull();
  // The due day itself is still in time; the day after is not.
  expect(prepaymentExpired("2025-03-07", "2025-03-11", calendar)).toBe(false);
  expect(prepaymentExpired("2025-03-07", "2025-03-12", calendar)).toBe(true);
});

test("who owes too much begins no new deal", () => {
  // 60,000 and 40,000 kopecks reach the limit exactly, which is allowed; one kopeck more is not.
  const credit = { overdue: 0, openKopecks: 60_000, dealKopecks: 40_000, limitKopecks: 100_000 };
  expect(creditBlockReason(credit)).toBeNull();
  expect(creditBlockReason({ ...credit, dealKopecks: 40_001 })).toMatch("Превышен лимит отсрочки");
  // Overdue invoices block a deal even though the sum is within the limit.
  expect(creditBlockReason({ ...credit, overdue: 2 })).toMatch("(2 шт.)");
});

test("requisites hold a payout back, the missing ones first", () => {
  const { name, inn, bank } = PLATFORM_OPERATOR;
  const full = {
    name,
    inn,
    bankName: bank.name,
    bik: bank.bik,
    bankAccount: bank.account,
    corrAccount: bank.correspondentAccount,
    legalForm: "LEGAL",
    mode: "SERVICE_CENTER",
  } as const;
  expect(payoutBlockReasons(full)).toEqual([]);
  expect(payoutBlockReasons({ ...full, inn: "1" })).toHaveLength(1);
  // A BIK of one space counts as missing, and the wrong INN is not mentioned while something is
  // missing.
  expect(payoutBlockReasons({ ...full, inn: "1", bik: " " })).toEqual([
    "Не заполнены реквизиты для выплаты: БИК — «Настройки» → «Реквизиты»",
  ]);
  const recipient = { ...PAYMENT_RECIPIENT_DEFAULTS, account: bank.account };
  // With the account filled in, the confirmation is all that the defaults still lack.
  expect(paymentEnableMissing(recipient)).toEqual(["отметка «Оферты подписаны»"]);
  expect(paymentEnableMissing({ ...recipient, offersConfirmed: true })).toEqual([]);
});
