import { vatIncludedKopecks } from "@/finance/platformFee";
import { computeTotals, toKopecks, toRubles, toVatRate } from "@/model/money/money";
import type { ActRevisionRow } from "@/model/requests/actParts";
import { type Deal, paidAdditions } from "./deals";
import type { RequestRecord } from "./requestRecords";

export const totalOf = (rows: readonly Pick<ActRevisionRow, "amount">[]): number =>
  toRubles(rows.reduce((sum, { amount }) => sum + toKopecks(amount), 0));

/** Of the parts and hours that were reported, with VAT. */
function reportedTotal({ parts, engineerHours, laborRate, vatRate }: RequestRecord): number {
  const { total } = computeTotals({
    parts,
    hours: engineerHours ?? 0,
    laborRate,
    vatRate: toVatRate(vatRate),
  });
  return toRubles(total);
}

/** What both sides of a deal have agreed on by now: the price, and each approved addition. */
export const agreedRows = (deal: Deal): ActRevisionRow[] => [
  { key: "base", label: "Работы по заявке", amount: deal.price ?? reportedTotal(deal.contractors) },
  ...paidAdditions(deal).map(({ id, reason, total }) => ({ key: id, label: reason, amount: total ?? 0 })),
];

/** The act of a deal keeps its rows from now on, whatever is agreed on later. */
export function keepAct({ deal, act }: RequestRecord): void {
  if (!deal || !act) return;
  const rows = agreedRows(deal);
  deal.issued = { rows, agreed: rows };
}

/** What the act of a request comes to, with VAT; of a deal, both sides have the same act. */
export function actTotal(request: RequestRecord): number | null {
  const { deal, act, agreement, externalPrice } = request;
  if (agreement?.external) return externalPrice;
  if (deal) return deal.issued && totalOf(deal.issued.rows);
  return act && reportedTotal(request);
}

/** What an own act brings in, without VAT. */
export function revenueOf(request: RequestRecord): number | null {
  const total = request.act && actTotal(request);
  if (total === null) return null;
  const kopecks = toKopecks(total);
  return toRubles(kopecks - vatIncludedKopecks(kopecks, request.vatRate));
}
