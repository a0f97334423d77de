import type { StockRefill, StockRow, Warehouse } from "@/model/parts/stockRecords";
import { numberError, parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";

/** Where a van can be filled up from. */
export const sourcesOf = (warehouses: readonly Warehouse[]) =>
  warehouses.filter(({ kind, isActive }) => kind === "CENTRAL" && isActive);

type RefillLine = StockRefill["lines"][number];

/**
 * What to send: as asked until the dispatcher types something else; an emptied field sends nothing of its part. Null
 * when nothing would be sent, or a quantity can't be read.
 */
export function answeredLines(asked: readonly RefillLine[], typed: Typed<string>) {
  if (Object.values(typed).some(numberError)) return null;
  const lines = asked.map(({ part, quantity }) => {
    const text = typed[part.id];
    return { partId: part.id, quantity: text === undefined ? quantity : (parseDecimal(text) ?? 0) };
  });
  return lines.some(({ quantity }) => quantity > 0) ? lines : null;
}

/** An asked part, and what the chosen source has of it. */
export function askedLines({ part, quantity }: RefillLine, source: readonly StockRow[] | undefined): Line[] {
  const free = Math.max(0, source?.find((row) => row.part.id === part.id)?.available ?? 0);
  return [
    part.name,
    { text: `${part.article} · просят ${formatNumber(quantity)} ${part.unit}`, kind: "caption" },
    source && {
      text: `на складе ${formatNumber(free)} ${part.unit}`,
      kind: "caption",
      tone: quantity > free ? "crit" : "smoke",
    },
  ];
}
