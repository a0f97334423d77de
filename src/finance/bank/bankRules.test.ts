/*
 * Pins down the Russian wording and the kopeck arithmetic of the bank rules. Table tests run
 * through the statuses of a statement and of its continuity, including one that the rules don't
 * know. The later tests share one invoice builder and one payment with a single proposed invoice,
 * which shows how proposals and the invoice list work together in searching and choosing.
 */
import { expect, test } from "vitest";
import type { BankPayment, MatchInvoice } from "./bankRecords";
import {
  bankContinuityLabel,
  bankIntegrityLabel,
  bankMatchPreview,
  choiceOf,
  foundInvoices,
  syncDayLines,
} from "./bankRules";

/**
 * Formatted amounts hold non-breaking spaces, which would never equal the ordinary ones typed in
 * the expectations. A null text comes out as undefined, so a test that expects null has to turn it
 * back.
 */
const plain = (text: string | null) => text?.replace(/\u00A0/g, " ");

// Differences are in kopecks, so -150 050 reads as -1 500,50 ₽. The same status with a difference
// of 0 gets the text about turnovers instead.
test.each([
  ["UNAVAILABLE", 0, "Банк не передал оба остатка для проверки полноты"],
  ["MATCHED", 0, "Начальный и конечный остатки сошлись"],
  ["DIFFERENT", -150_050, "Расхождение конечного остатка · -1 500,50 ₽"],
  ["DIFFERENT", 0, "Обороты по документам отличаются от итогов выписки"],
])("a statement that is %s by %d", (status, difference, text) => {
  expect(plain(bankIntegrityLabel({ status, difference }))).toBe(text);
});

// Every row starts its gap on 02.03, so the row that also ends then must name one day and not a
// range.
test.each([
  ["MATCHED", "2027-03-04", "Остаток сошёлся с 01.03.2027"],
  ["UNAVAILABLE", "2027-03-04", "Для сравнения с 01.03.2027 нужны оба остатка"],
  ["GAP", "2027-03-02", "Пропуск сверки за 02.03.2027"],
  ["GAP", "2027-03-04", "Пропуск сверки с 02.03.2027 по 04.03.2027"],
  ["MISMATCH", "2027-03-04", "Расхождение с 01.03.2027 · 10,00 ₽"],
  ["NEWER", "2027-03-04", null],
])("a day that continues the one before: %s until %s", (status, through, text) => {
  const continuity = { status, through, previousDate: "2027-03-01", from: "2027-03-02", difference: 1000 };
  expect(plain(bankContinuityLabel(continuity)) ?? null).toBe(text);
});

test("only a day that was reconciled tells its operations", () => {
  const day = {
    date: "2027-03-02",
    operations: 3,
    error: null,
    integrity: null,
    continuity: null,
    canRetry: true,
  };
  expect(syncDayLines({ ...day, status: "PROCESSED" })[0]).toBe("02.03.2027 · Обработана · операций 3");
  expect(syncDayLines({ ...day, status: "ERROR" })[0]).toBe("02.03.2027 · Ошибка");
});

// In kopecks, 100 001 − 100 000 leaves 1 to pay, and 99 999 − 100 000 is 1 too much.
test.each([
  [1000.01, { remaining: 0.01, overpaid: 0 }],
  [999.99, { remaining: 0, overpaid: 0.01 }],
])("a payment of 1000 for %d", (outstanding, left) => {
  expect(bankMatchPreview(outstanding, 1000)).toEqual(left);
});

const invoice = (id: string, change: Partial<MatchInvoice> = {}): MatchInvoice => ({
  id,
  number: `KLV-С-2027-${id}`,
  status: "ISSUED",
  amount: 100.3,
  paidAmount: 50.1,
  bonusAmount: 0.1,
  customer: { name: "Карьер «Белый Лог»" },
  ...change,
});
/**
 * The proposal says 7 where invoice 1 itself would give 50.1, so a result shows which of the two
 * it came from.
 */
const payment = {
  candidates: [{ id: "1", number: "KLV-С-2027-1", reasons: [], outstanding: 7, customerName: "Карьер" }],
} as unknown as BankPayment;

test("other open invoices are found by number and customer, fifteen at most", () => {
  const invoices = [
    invoice("1"),
    invoice("2"),
    invoice("3", { status: "PAID" }),
    invoice("4", { status: "CANCELLED" }),
  ];
  const found = (search: string) => foundInvoices(payment, invoices, search).map(({ id }) => id);
  // Only invoice 2 can be found: 1 is already proposed, 3 is paid and 4 is cancelled.
  expect([found("  белый "), found("2027-2 КАРЬЕР"), found(" "), found("завод")]).toEqual([
    ["2"],
    ["2"],
    [],
    [],
  ]);
  // The ids run from 10 to 29 and so miss the proposed "1"; all twenty match, and only the limit
  // cuts them.
  const many = Array.from({ length: 20 }, (_, n) => invoice(`${n + 10}`));
  expect(foundInvoices(payment, many, "klv")).toHaveLength(15);
});

test("what is still to be paid comes from the proposal, else from the invoice while it is open", () => {
  const invoices = [invoice("1"), invoice("2"), invoice("3", { status: "PAID" })];
  const outstanding = (chosen: string | null) => choiceOf(payment, invoices, chosen)?.outstanding;
  // For invoice 2, 10 030 − 5 010 − 10 kopecks leaves 5 010, or 50.1 roubles.
  expect(["1", "2", "3", null].map(outstanding)).toEqual([7, 50.1, undefined, undefined]);
});
