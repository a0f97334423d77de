/*
 * Checks how invoice numbers are read and built, and the wording of statuses and bank purposes.
 */
import { expect, test } from "vitest";
import { invoiceNumber } from "./invoiceRules";
import {
  invoiceNumbersIn,
  invoiceStatusText,
  kalvorInvoiceNumber,
  kalvorInvoicePurpose,
  payoutPurpose,
  refundPurpose,
} from "./platformInvoices";

// Two spellings of one number give one entry. Six digits after the year match nothing rather than
// being cut to five, and with no separators the first four digits are the year.
test.each([
  ["", []],
  ["KLV С 2025 7", ["KLV-С-2025-00007"]],
  ["по сч. klv c 2025/42, он же KLV-С-2025-00042", ["KLV-С-2025-00042"]],
  ["KLV-С-2025-123456", []],
  ["KLV—С_2025—1 и KLVС20252", ["KLV-С-2025-00001", "KLV-С-2025-00002"]],
])("a payment for %j names %j", (text, numbers) => {
  expect(invoiceNumbersIn(text)).toEqual(numbers);
  expect(kalvorInvoiceNumber(2025, 42)).toBe("KLV-С-2025-00042");
});

// Today is fixed at 2025-03-10. A stored OVERDUE is believed even before the due day, and the
// count of days then stops at 0.
test.each([
  ["ISSUED", "2025-03-10", "Оплатить сегодня"],
  ["ISSUED", "2025-03-09", "Просрочен на 1 день"],
  ["PARTIAL", "2025-03-11", "Оплачен частично, до 11.03"],
  ["OVERDUE", "2025-03-11", "Просрочен на 0 дней"],
  ["ISSUED", "2025-03-12", "Ждёт оплаты до 12.03"],
  ["PAID", "2025-03-01", "Оплачен"],
] as const)("%s, due on %s: %s", (status, dueDate, text) => {
  expect(invoiceStatusText({ status, dueDate }, "2025-03-10")).toBe(text);
});

// The refund text is cut at 210 characters, however long the number.
test("what bank orders say", () => {
  expect(kalvorInvoicePurpose("KLV-С-2025-00042", "2025-03-10", "KV-17", 22, 123_456)).toBe(
    "Оплата по счёту № KLV-С-2025-00042 от 10.03.2025 за ремонт по заявке KV-17 (агентский договор). В т. ч. НДС 22% 1 234,56 руб.",
  );
  expect(payoutPurpose("KLV-С-2025-00042", 5.5, 100)).toMatch(
    "№ KLV-С-2025-00042 за вычетом вознаграждения агента 5.5 % (1,00 руб.). НДС не облагается",
  );
  expect(refundPurpose("N".repeat(300))).toHaveLength(210);
});

// Only a leading "АКТ-" is replaced; elsewhere it stays, and the prefix is put in front.
test.each([
  ["АКТ-2025-0042", "СЧ-2025-0042"],
  ["0042", "СЧ-0042"],
  ["7-АКТ-1", "СЧ-7-АКТ-1"],
])("the act %s is billed as %s", (act, invoice) => {
  expect(invoiceNumber(act)).toBe(invoice);
});
