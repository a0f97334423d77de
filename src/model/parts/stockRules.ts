import { round2 } from "../money/rounding";
import { LOW_STOCK_QUOTE_MAX_LINES } from "./stockCodes";
import type { CatalogPart } from "./stockRecords";

/** The free quantity; a negative one stands, since it shows a wrong booking. */
export function available(quantity: number, reserved: number): number {
  return round2(quantity - reserved);
}

/** The suggested price of a part from own stock. */
export function salePrice(cost: number, markupPercent: number | null): number {
  return round2(cost * (1 + (markupPercent ?? 0) / 100));
}

interface Cover {
  warehouse: { id: string };
  available: number;
}

/**
 * What the offered warehouses can't cover of a part for a request. What the request itself holds of it counts as free
 * in its warehouse.
 */
export function requestPartShortage(
  wanted: number,
  rows: readonly Cover[],
  own?: { warehouseId: string | null; quantity: number } | null,
): number {
  if (!Number.isFinite(wanted) || wanted <= 0) return 0;
  const covered = rows.reduce((sum, row) => {
    const held = own?.warehouseId === row.warehouse.id ? own.quantity : 0;
    return sum + Math.max(0, row.available + held);
  }, 0);
  return Math.max(0, round2(wanted - covered));
}

interface LowStockLine {
  partId: string;
  article: string;
  name: string;
  unit: string;
  quantity: number;
}

const COUNTABLE: readonly string[] = ["шт", "компл"];

/** Upwards, without what floating point adds: 1 - 0.7 is a little more than 0.3. */
function roundUp(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.ceil(Number((value * scale).toFixed(6))) / scale;
}

type Minimum = Pick<CatalogPart, "isActive" | "minQuantity" | "available">;

/** What the company lacks of its minimum. A negative balance counts as none. */
const shortfallOf = ({ isActive, minQuantity, available: free }: Minimum): number =>
  isActive && minQuantity !== null ? Math.max(0, minQuantity - Math.max(0, free ?? 0)) : 0;

export const runsLow = (part: Minimum): boolean => shortfallOf(part) > 0;

/** What to ask suppliers for, the parts that lack most of their minimum first, and how many did not fit. */
export function lowStockQuoteLines(
  parts: readonly (Minimum & Pick<CatalogPart, "id" | "article" | "name" | "unit">)[],
): { lines: LowStockLine[]; more: number } {
  const low = parts.flatMap((part) => {
    const { id, article, name, unit, minQuantity } = part;
    const shortfall = shortfallOf(part);
    if (!minQuantity || shortfall === 0) return [];
    const quantity = roundUp(shortfall, COUNTABLE.includes(unit) ? 0 : 2);
    if (quantity <= 0) return [];
    return [{ share: shortfall / minQuantity, line: { partId: id, article, name, unit, quantity } }];
  });
  low.sort((a, b) => b.share - a.share || a.line.name.localeCompare(b.line.name, "ru"));
  return {
    lines: low.slice(0, LOW_STOCK_QUOTE_MAX_LINES).map(({ line }) => line),
    more: Math.max(0, low.length - LOW_STOCK_QUOTE_MAX_LINES),
  };
}

interface CustodyFigures {
  reserved: number;
  issued: number;
  received: number;
  requestedReturn: number;
  returned: number;
}

const left = (quantity: number) => Math.max(0, round2(quantity));

/** What the engineer still has: what he gives back counts as gone, taken back by the warehouse or not. */
export const withEngineer = ({ received, requestedReturn }: CustodyFigures): number =>
  left(received - requestedReturn);

/** Where the parts of a repair are now; those that are nowhere any more drop out. */
export function repairPartReadiness<Row extends CustodyFigures>(
  rows: readonly Row[],
): (Row & { withEngineer: number; beingIssued: number })[] {
  return rows
    .map((row) => ({
      ...row,
      reserved: left(row.reserved - row.issued + row.returned),
      withEngineer: withEngineer(row),
      beingIssued: left(row.issued - row.received),
    }))
    .filter(({ reserved, withEngineer, beingIssued }) => reserved + withEngineer + beingIssued > 0);
}
