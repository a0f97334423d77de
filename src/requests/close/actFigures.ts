import { agreedPriceTotals, toKopecks, type VatRate, vatLabel } from "@/model/money/money";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { type ClosePriceForm, type CloseWorkForm, closeTotals } from "./closeRules";

export interface ActFigures {
  /** In kopecks. */
  rows: { label: string; amount: number }[];
  total: number;
}

/** What the act will come to. Works won on the exchange cost what was agreed there. */
export function actFigures(
  { source, additions, parts, engineerHours }: RequestDetail,
  { prices, work }: { prices: ClosePriceForm; work: CloseWorkForm },
  vatRate: VatRate,
): ActFigures {
  if (source?.price != null) {
    const approved = additions
      .filter(({ status }) => status === "APPROVED")
      .reduce((sum, { net }) => sum + toKopecks(net ?? 0), 0);
    const { agreedBase, extra, vat, total } = agreedPriceTotals(source.price, vatRate, approved);
    const rows = [
      { label: "Основные работы по заявке с биржи", amount: agreedBase },
      ...(extra > 0 ? [{ label: "Согласованные дополнения", amount: extra }] : []),
      { label: vatLabel(vatRate), amount: vat },
    ];
    return { rows, total };
  }
  const { materials, labor, vat, total } = closeTotals(parts, engineerHours ?? 0, prices, vatRate, work);
  const rows = [
    { label: "Запчасти", amount: materials },
    { label: "Работы", amount: labor },
    { label: vatLabel(vatRate), amount: vat },
  ];
  return { rows, total };
}

/** An addition that nobody has decided on would be missing from the agreed price. */
export const waitsForAddition = ({ source, additions }: Pick<RequestDetail, "source" | "additions">) =>
  source?.price != null && additions.some(({ status }) => status === "PENDING");
