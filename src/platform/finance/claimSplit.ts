import { feeKopecks } from "@/finance/platformFee";

interface DealInvoice {
  id: string;
  paidKop: number;
  refundedKop: number;
}

interface ClaimedDeal {
  invoices: readonly DealInvoice[];
  /** The part that goes back to the customer. */
  refundKop: number;
  feePercent: number;
}

interface SplitInvoice {
  id: string;
  refundKop: number;
  /** What remains for the contractor. */
  payoutKop: number;
  /** The platform's, of what remains. */
  feeKop: number;
}

const heldOf = ({ paidKop, refundedKop }: DealInvoice): number => Math.max(0, paidKop - refundedKop);

/** Takes a partial refund from a deal's invoices in their order. */
export function claimSplit({
  invoices,
  refundKop,
  feePercent,
}: ClaimedDeal): { invoices: SplitInvoice[]; error?: undefined } | { error: string; invoices?: undefined } {
  if (refundKop <= 0) return { error: "Сумма возврата больше нуля" };
  if (refundKop >= invoices.reduce((sum, invoice) => sum + heldOf(invoice), 0)) {
    return { error: "Возврат не меньше поступившего — выберите «Вернуть заказчику»" };
  }
  let left = refundKop;
  return {
    invoices: invoices.map((invoice) => {
      const held = heldOf(invoice);
      const refund = Math.min(held, left);
      left -= refund;
      const feeKop = feeKopecks(held - refund, feePercent);
      return { id: invoice.id, refundKop: refund, payoutKop: held - refund - feeKop, feeKop };
    }),
  };
}
