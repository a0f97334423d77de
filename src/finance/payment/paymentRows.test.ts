/*
 * Checks the texts that payment and claim records turn into. One base payment, seen by the
 * contractor, is shared by the tests; each case overrides only the fields that it is about.
 */
import { expect, test } from "vitest";
import type { DealClaim, RequestPayment } from "./paymentRecords";
import { claimRows, paymentRows } from "./paymentRows";

/**
 * `as const` keeps "ACT" and "PLANNED" as literals, which the record types ask for; plain strings
 * would not compile.
 */
const invoice = {
  id: "1",
  kind: "ACT",
  number: "KLV-С-2026-00001",
  amount: 1000,
  statusText: "Оплачен",
  dueDate: "2026-03-12",
  demo: false,
  payout: { held: true, status: "PLANNED", amount: 930, dueOn: "2026-03-14" },
  refund: null,
} as const;
/**
 * The second invoice differs by id, which keeps it in the list of other invoices; the first
 * repeats the current one and must not appear twice.
 */
const payment: RequestPayment = {
  mode: "AFTER_ACCEPTANCE",
  side: "contractor",
  deferDays: 0,
  payDueWorkingDays: 3,
  feePercent: null,
  awaitingPrepayment: false,
  payoutDelayWorkingDays: 2,
  invoice,
  invoices: [invoice, { ...invoice, id: "0", kind: "PREPAYMENT", number: "KLV-С-2026-00000" }],
};
/**
 * Turns no-break spaces into plain ones, so that the expected texts can be typed normally.
 */
const shown = (change: Partial<RequestPayment>) =>
  paymentRows({ ...payment, ...change }).map(({ label, value }) =>
    `${label}: ${value}`.replace(/\u00A0/g, " "),
  );

// The claim replaces only the status words: the payout is still PLANNED, so its date stays. A fee
// of null reads as 0 %.
test("a contractor reads why his payout stands still, and what other invoices there are", () => {
  expect(shown({})).toEqual([
    "Оплата заказчика: после приёмки, отсрочка 0 дн.",
    "Вознаграждение КАЛВОР: 0 %",
    "По акту: KLV-С-2026-00001",
    "Сумма: 1 000 ₽",
    "Статус счёта: Оплачен",
    "Выплата: Стоит — претензия заказчика, 930 ₽ · Выплата 14.03 — через 2 рабочих дня после приёмки",
    "Предоплата KLV-С-2026-00000: 1 000 ₽, оплачен",
  ]);
});

// Each case looks for one whole line among the rows, not for a part of it. A SENT payout loses its
// date, and a null deferral falls back to the 3 working days.
test.each<[string, Partial<RequestPayment>, string]>([
  [
    "a customer who has to pay first",
    { mode: "PREPAY", side: "customer", awaitingPrepayment: true },
    "Ожидает оплаты: внесите предоплату до 12.03.2026 — исполнитель приступит после её поступления",
  ],
  ["works that are not accepted yet", { invoice: null }, "Счёт: при приёмке работ"],
  ["working days", { deferDays: null }, "Оплата заказчика: после приёмки, 3 рабочих дня"],
  [
    "a payout on its way",
    { invoice: { ...invoice, payout: { ...invoice.payout, held: false, status: "SENT" } } },
    "Выплата: Отправлено в банк, 930 ₽",
  ],
])("%s", (_, change, line) => {
  expect(shown(change)).toContain(line);
});

// The comment's side, PLATFORM, is not among the known sides and so gets the platform's name. Its
// time is left to a pattern, and a null refund adds no row.
test("a claim that is settled tells its end", () => {
  const claim: DealClaim = {
    id: "1",
    status: "DONE",
    statusText: "Закрыта",
    reason: "Течёт",
    refundAmount: null,
    comments: [{ id: "2", side: "PLATFORM", createdAt: "2026-03-12T09:00:00Z", text: "Проверяем" }],
    resolution: "Исправлено",
  };
  const { head, rest } = claimRows("contractor", claim);
  expect(head[0]?.value).toBe("Закрыта");
  expect(rest.map(({ label }) => label)).toEqual([expect.stringMatching(/^КАЛВОР · /), "Решение"]);
});
