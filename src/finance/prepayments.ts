import { formatMoney } from "@/model/money/money";
import type { TransitionCode } from "@/model/requests/transitions";
import { formatIsoDate } from "@/model/time/days";
import {
  type InvoiceKind,
  type InvoiceStatus,
  PAY_DUE_WORKING_DAYS_DEFAULT,
  workingDaysText,
} from "./platformInvoices";
import { addWorkingDaysIso, paymentsToday, type WorkingDayCalendar } from "./workingDays";

/** A new customer pays in advance; one who has paid before, or has terms of his own, after the works. */
export type CustomerPaymentMode = "PREPAY" | "AFTER_ACCEPTANCE";

/** The least amount for which a customer's payment history counts. */
export const PAYMENT_HISTORY_MIN_AMOUNT_DEFAULT = 10_000;

export const customerPaymentMode = (customer: {
  paidInvoices: number;
  hasTerms: boolean;
}): CustomerPaymentMode => (customer.paidInvoices > 0 || customer.hasTerms ? "AFTER_ACCEPTANCE" : "PREPAY");

export const customerPaymentText = (
  mode: CustomerPaymentMode,
  workingDays = PAY_DUE_WORKING_DAYS_DEFAULT,
): string =>
  mode === "PREPAY"
    ? "Заказчик новый — работа после предоплаты"
    : `Оплата после приёмки, срок ${workingDaysText(workingDays)}`;

/** Steps of a request that wait for the prepayment. */
export const PREPAYMENT_GUARDED: readonly TransitionCode[] = ["ACCEPT", "START", "ARRIVE"];

export function prepaymentBlockReason(
  transitionCode: TransitionCode,
  invoice: { kind: InvoiceKind; status: InvoiceStatus; dueDate: string } | null,
): string | null {
  if (invoice?.kind !== "PREPAYMENT" || !PREPAYMENT_GUARDED.includes(transitionCode)) return null;
  if (invoice.status === "PAID" || invoice.status === "CANCELLED") return null;
  return `Заявка ждёт предоплаты заказчика (счёт до ${formatIsoDate(invoice.dueDate)}) — приступать можно после её поступления`;
}

/** So many working days a prepayment invoice stays open. */
export const PREPAYMENT_GRACE_WORKING_DAYS = 2;

export const prepaymentExpired = (
  issuedOn: string,
  today: string | undefined,
  calendar: WorkingDayCalendar,
): boolean =>
  (today ?? paymentsToday()) > addWorkingDaysIso(issuedOn, PREPAYMENT_GRACE_WORKING_DAYS, calendar);

/** What goes back to the customer of a deal that is off. */
export const prepaymentRefundKopecks = (invoice: {
  kind: InvoiceKind;
  status: InvoiceStatus;
  paidKopecks: number;
}): number =>
  invoice.kind === "PREPAYMENT" && invoice.status !== "CANCELLED" ? Math.max(0, invoice.paidKopecks) : 0;

interface Credit {
  /** How many of the customer's invoices are overdue. */
  overdue: number;
  openKopecks: number;
  dealKopecks: number;
  /** Of his deferrals in all. */
  limitKopecks: number | null;
}

/** Why a customer may not begin another deal yet. */
export function creditBlockReason({
  overdue,
  openKopecks,
  dealKopecks,
  limitKopecks,
}: Credit): string | null {
  if (overdue > 0) {
    return `Есть просроченный счёт КАЛВОР (${overdue} шт.) — новые сделки на бирже после оплаты. Счета — в разделе «Счета»`;
  }
  if (limitKopecks === null || openKopecks + dealKopecks <= limitKopecks) return null;
  return `Превышен лимит отсрочки: не оплачено ${formatMoney(openKopecks)} ₽, лимит ${formatMoney(limitKopecks)} ₽ — новые сделки после оплаты счетов`;
}
