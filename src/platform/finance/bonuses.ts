import { codes } from "@/model/text/codes";

// What customers earn on payments through the platform, in kopecks. The server applies these rules.

export const BUYER_BONUS_PERCENT = 1.5;
/** The most of an invoice that bonuses pay. */
export const BONUS_INVOICE_CAP_PERCENT = 50;

const entries = codes({
  ACCRUAL: "Начислено",
  SPEND: "Оплачено бонусами",
  RESTORE: "Возвращено на баланс",
});
export const BONUS_ENTRY_KINDS = entries.codes;
export const BONUS_ENTRY_LABELS = entries.labels;

export const bonusAccrualKopecks = (paidKopecks: number, capKopecks: number): number =>
  Math.max(0, Math.min(Math.round((paidKopecks * BUYER_BONUS_PERCENT) / 100), capKopecks));

export const bonusSpendKopecks = (balanceKopecks: number, invoiceKopecks: number): number =>
  Math.max(0, Math.min(balanceKopecks, Math.floor((invoiceKopecks * BONUS_INVOICE_CAP_PERCENT) / 100)));

interface Refunded {
  refundKop: number;
  /** What is still held of the deal's money. */
  moneyLeftKop: number;
  bonusLeftKop: number;
}

/** Money goes back first, then bonuses. */
export function bonusRefundSplit({ refundKop, moneyLeftKop, bonusLeftKop }: Refunded) {
  const moneyKop = Math.max(0, Math.min(refundKop, moneyLeftKop));
  return { moneyKop, bonusKop: Math.max(0, Math.min(refundKop - moneyKop, bonusLeftKop)) };
}
