/*
 * Turns payment, claim and readiness records into label and value texts for the screens. Small
 * helpers word the single values; `paymentRows` and `claimRows` set the order of the rows and
 * leave out those that do not apply. Nothing here fetches or keeps state, so the same record gives
 * the same rows.
 */
import { formatRub } from "@/model/money/roubles";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import { formatIsoDate } from "@/model/time/days";
import { DEMO_PAYMENTS_LABEL } from "../demoPayments";
import { PAYOUT_STATUS_LABELS, payoutDateText } from "../payouts";
import { INVOICE_KIND_LABELS, workingDaysText } from "../platformInvoices";
import type { DealClaim, DealClaimAnswer, PaymentReadiness, RequestPayment } from "./paymentRecords";

export interface PaymentRow {
  label: string;
  value: string;
}

/**
 * With PREPAY the deferral and the working days are ignored. Otherwise only null means that no
 * deferral was agreed: 0 is an agreed one and reads "отсрочка 0 дн.".
 */
function customerText({ mode, deferDays, payDueWorkingDays }: RequestPayment): string {
  if (mode === "PREPAY") return "предоплата";
  const term = deferDays === null ? workingDaysText(payDueWorkingDays) : `отсрочка ${deferDays} дн.`;
  return `после приёмки, ${term}`;
}

/**
 * Both sides wait for the same money, but only the customer can act on it, so the contractor is
 * told to hold off instead.
 */
const awaitedText = (side: RequestPayment["side"], due: string): string =>
  side === "customer"
    ? `внесите предоплату до ${due} — исполнитель приступит после её поступления`
    : `заказчик вносит предоплату до ${due}; принять и выехать — после поступления`;

/**
 * Undefined, when there is no invoice or no payout, makes the caller drop the row.
 */
function payoutText({ invoice, payoutDelayWorkingDays }: RequestPayment): string | undefined {
  if (!invoice?.payout) return undefined;
  const { held, status, amount, dueOn } = invoice.payout;
  // A hold by a claim hides the payout's own status, whatever that is.
  const state = held ? "Стоит — претензия заказчика" : PAYOUT_STATUS_LABELS[status];
  // The date is a plan, so it is added only while the status is PLANNED and a day is known;
  // otherwise the false or null part leaves no trace in the text.
  return dots(
    `${state}, ${formatRub(amount)}`,
    status === "PLANNED" && dueOn && payoutDateText(dueOn, payoutDelayWorkingDays),
  );
}

/** What a deal costs through the platform, and when it is paid and paid out. */
export function paymentRows(payment: RequestPayment): PaymentRow[] {
  const { side, feePercent, awaitingPrepayment, invoice, invoices = [] } = payment;
  const payout = payoutText(payment);
  const refund = invoice?.refund;
  // Gives a list of one row or none, to be spread in place. An empty string drops the row too,
  // while "0 %" stays, being a non-empty text.
  const row = (label: string, value: string | false | null | undefined): PaymentRow[] =>
    value ? [{ label, value }] : [];
  // The order here is the order on the screen, and `PaymentRows` uses a row's place as its key.
  // Without an invoice, one row says when it will come, in place of the five that describe it.
  return [
    ...row("Демо", invoice?.demo && DEMO_PAYMENTS_LABEL),
    ...row(
      "Ожидает оплаты",
      awaitingPrepayment && invoice && awaitedText(side, formatIsoDate(invoice.dueDate)),
    ),
    ...row("Оплата заказчика", customerText(payment)),
    ...row("Вознаграждение КАЛВОР", side === "contractor" && `${formatNumber(feePercent ?? 0)} %`),
    ...row("Счёт", !invoice && "при приёмке работ"),
    ...(invoice
      ? [
          ...row(INVOICE_KIND_LABELS[invoice.kind], invoice.number),
          ...row("Сумма", formatRub(invoice.amount)),
          ...row("Статус счёта", invoice.statusText),
          ...row("Выплата", payout),
          ...row(
            "Возврат заказчику",
            refund && `${PAYOUT_STATUS_LABELS[refund.status]}, ${formatRub(refund.amount)}`,
          ),
        ]
      : []),
    ...invoices
      .filter(({ id }) => id !== invoice?.id)
      .map(({ kind, number, amount, statusText }) => ({
        label: `${INVOICE_KIND_LABELS[kind]} ${number}`,
        value: `${formatRub(amount)}, ${statusText.toLowerCase()}`,
      })),
  ];
}

/**
 * Keyed by plain string because a comment's side is not a closed type; a lookup may find nothing,
 * and callers need a fallback.
 */
const SIDES: Readonly<Record<string, string>> = { CUSTOMER: "Заказчик", CONTRACTOR: "Исполнитель" };

/** A claim above its photos, and below them. */
export function claimRows(side: DealClaimAnswer["side"], claim: DealClaim) {
  const { status, statusText, reason, refundAmount, comments, resolution } = claim;
  const isOpen = status === "OPEN";
  const head: PaymentRow[] = [
    { label: "Статус", value: `${statusText}${isOpen && side === "contractor" ? " — выплата стоит" : ""}` },
    { label: "Претензия", value: reason },
  ];
  // The resolution and the hint on answering exclude each other: the first needs a closed claim,
  // the second an open one. Comments keep the order in which they came. A refund of 0 is still
  // shown, since only null means none.
  const rest: (PaymentRow | false)[] = [
    refundAmount !== null && { label: "Возвращено заказчику", value: formatRub(refundAmount) },
    ...comments.map((comment) => ({
      label: dots(SIDES[comment.side] ?? "КАЛВОР", formatDateTime(comment.createdAt)),
      value: comment.text,
    })),
    !isOpen && !!resolution && { label: "Решение", value: resolution },
    isOpen && { label: "Ответить или снять", value: "в веб-кабинете КАЛВОР, карточка заявки" },
  ];
  return { head, rest: rest.filter((row) => row !== false) };
}

/**
 * PLATFORM is added here and not to `SIDES`, where it would change the author shown above the
 * platform's comments in a claim.
 */
const OWNERS: Readonly<Record<string, string>> = { ...SIDES, PLATFORM: "Владелец платформы" };

/**
 * An empty list of issues is good news and gets a line of its own, so the result is never empty.
 */
export const readinessLines = ({ issues }: PaymentReadiness): string[] =>
  issues.length === 0
    ? ["Реквизиты для счёта и выплаты заполнены"]
    : issues.map(({ owner, message }) => `${OWNERS[owner] ?? ""} · ${message}`);
