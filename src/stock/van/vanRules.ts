import { hasKept } from "@/core/taken";
import type { RefillInput } from "@/model/parts/stockBodies";
import type { StockRefill, VehicleStock, VehicleStockRow } from "@/model/parts/stockRecords";
import { NOT_BELOW_ZERO, numberError, parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";
import type { Typed } from "@/ui/formStore";
import type { Line } from "@/ui/Lines";
import { refillLinesText } from "../refillTexts";

/** What the engineer types: how much of each part by its id, and his comment. */
type RefillTexts = Typed<string>;

/** What he asks for, in the order in which he thought of it. */
export function askedParts({ note: _, ...quantities }: RefillTexts): RefillInput["lines"] {
  return Object.entries(quantities)
    .map(([partId, text]) => ({ partId, quantity: parseDecimal(text) ?? 0 }))
    .filter(({ quantity }) => quantity > 0);
}

/** The request goes for the first van, also where there are two. */
export function refillBody(typed: RefillTexts, { warehouses }: Pick<VehicleStock, "warehouses">) {
  const [van] = warehouses;
  const lines = askedParts(typed);
  const { note, ...quantities } = typed;
  if (
    !van ||
    lines.length === 0 ||
    Object.values(quantities).some((text) => numberError(text, NOT_BELOW_ZERO))
  )
    return null;
  return { warehouseId: van.id, note: note?.trim() || null, lines };
}

/** Whether a request for parts is the one that was sent. */
export const isAskedSo = (refill: StockRefill, { warehouseId, note, lines }: RefillInput) =>
  refill.warehouse.id === warehouseId &&
  hasKept(refill, { note }) &&
  refill.lines.length === lines.length &&
  lines.every(({ partId, quantity }) =>
    refill.lines.some((line) => line.part.id === partId && line.quantity === quantity),
  );

const REFILL_TONES = { PENDING: "warn", DONE: "safe", REJECTED: "crit" } as const;

export function refillLines(refill: StockRefill, label: string): Line[] {
  return [
    {
      text: dots(label, formatDateTime(refill.createdAt)),
      kind: "secondary",
      tone: REFILL_TONES[refill.status],
    },
    refillLinesText(refill),
    refill.comment && { text: refill.comment, kind: "secondary" },
  ];
}

export const leftText = ({ available, part }: VehicleStockRow) =>
  available > 0 ? `${formatNumber(available)} ${part.unit}` : "закончилось";
