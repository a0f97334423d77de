import { vatIncludedKopecks } from "@/finance/platformFee";
import { computeTotals, toKopecks, toRubles, toVatRate } from "@/model/money/money";
import type { ActRevisionRow } from "@/model/requests/actParts";
import type { World } from "../world";
import { actOf, type Deal, paidAdditions } from "./deals";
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

/** The act of a deal as its approved corrections have left it: the agreed price, and each approved addition. */
export function actRowsOf({ actRevisions }: World, deal: Deal): ActRevisionRow[] {
  const { price, contractors } = deal;
  const issued = [
    { key: "base", label: "Работы по заявке", amount: price ?? reportedTotal(contractors) },
    ...paidAdditions(deal).map(({ id, reason, total }) => ({ key: id, label: reason, amount: total ?? 0 })),
  ];
  return (actRevisions.revisions.get(contractors.id) ?? [])
    .filter(({ status }) => status === "APPROVED")
    .reduceRight(
      (rows, { lines }) =>
        rows.map((row) => ({
          ...row,
          amount: lines.find(({ key }) => key === row.key)?.after ?? row.amount,
        })),
      issued,
    );
}

/** What the act of a request comes to, with VAT; of a deal, both sides have the same act. */
export function actTotal(world: World, request: RequestRecord): number | null {
  if (!actOf(request)) return null;
  return request.deal ? totalOf(actRowsOf(world, request.deal)) : reportedTotal(request);
}

/** What an own act brings in, without VAT. */
export function revenueOf(world: World, request: RequestRecord): number | null {
  const total = request.act && actTotal(world, request);
  if (total === null) return null;
  const kopecks = toKopecks(total);
  return toRubles(kopecks - vatIncludedKopecks(kopecks, request.vatRate));
}
