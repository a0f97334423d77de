import type { StockRefill, StockRow, Warehouse } from "@/model/parts/stockRecords";
import { NOT_BELOW_ZERO, numberError, parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";

/** Where a van can be filled up from. */
export const sourcesOf = (warehouses: readonly Warehouse[]) =>
  warehouses.filter(({ kind, isActive }) => kind === "CENTRAL" && isActive);

type RefillLine = StockRefill["lines"][number];

/** As asked until the dispatcher types something else; an emptied field sends nothing of its part. */
function sentOf({ part, quantity }: RefillLine, typed: Typed<string>): number {
  const text = typed[part.id];
  return text === undefined ? quantity : (parseDecimal(text) ?? 0);
}

/** What to send. Null when nothing would be sent, or a quantity can't be read. */
export function answeredLines(asked: readonly RefillLine[], typed: Typed<string>) {
  if (Object.values(typed).some((text) => numberError(text, NOT_BELOW_ZERO))) return null;
  const lines = asked.map((line) => ({ partId: line.part.id, quantity: sentOf(line, typed) }));
  return lines.some(({ quantity }) => quantity > 0) ? lines : null;
}

export type AnsweredLines = NonNullable<ReturnType<typeof answeredLines>>;

const freeOf = ({ part }: RefillLine, source: readonly StockRow[]) =>
  Math.max(0, source.find((row) => row.part.id === part.id)?.available ?? 0);

/** Whether the source has less of a part than would be sent. */
export const isShort = (line: RefillLine, typed: Typed<string>, source: readonly StockRow[] = []) =>
  sentOf(line, typed) > freeOf(line, source);

/** An asked part, and what the chosen source has of it. */
export function askedLines(
  line: RefillLine,
  source: readonly StockRow[] | undefined,
  short: boolean,
): Line[] {
  const { part, quantity } = line;
  return [
    part.name,
    { text: `${part.article} · просят ${formatNumber(quantity)} ${part.unit}`, kind: "caption" },
    source && {
      text: `на складе ${formatNumber(freeOf(line, source))} ${part.unit}`,
      kind: "caption",
      tone: short ? "crit" : "smoke",
    },
  ];
}

/** Whether it is this answer that the request got, and not a colleague's. */
export const isAnsweredSo = ({ status, lines }: StockRefill, answered: AnsweredLines) =>
  status === "DONE" &&
  lines.every(
    ({ part, sent = 0 }) => sent === (answered.find(({ partId }) => partId === part.id)?.quantity ?? 0),
  );
