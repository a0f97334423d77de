import type { StockRow } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";

/** What a row says of its quantity, and whether that is urgent. */
export function lowStockTexts({ part, quantity, available, negative }: StockRow) {
  return {
    quantity: `${formatNumber(quantity)} ${part.unit}`,
    tone: negative || available <= 0 ? ("crit" as const) : ("warn" as const),
    minimum: part.minQuantity === null ? null : `мин. ${formatNumber(part.minQuantity)}`,
  };
}
