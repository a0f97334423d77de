import type { StockRefill } from "@/model/parts/stockRecords";
import { formatNumber } from "@/model/text/numbers";

/** What a refill is about: the parts sent once it is done, else those asked for. */
export function refillLinesText({ status, lines }: Pick<StockRefill, "status" | "lines">): string {
  return lines
    .map(({ part, quantity, sent = 0 }) => {
      return `${part.name} — ${formatNumber(status === "DONE" ? sent : quantity)} ${part.unit}`;
    })
    .join("; ");
}
