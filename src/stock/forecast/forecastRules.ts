import { round2 } from "@/model/money/rounding";
import type { ReserveForecastStockInput } from "@/model/parts/requestStockBodies";
import type {
  ForecastItem,
  ForecastRepair,
  IssueQueue,
  StockForecastAnswer,
  SupplyOption,
} from "@/model/parts/stockForecast";
import type { StockLot } from "@/model/parts/stockLots";
import type { Warehouse } from "@/model/parts/stockRecords";
import { parseDecimal } from "@/model/text/decimals";
import { formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDate } from "@/model/time/dates";
import type { Line } from "@/ui/Lines";

export const HORIZONS = [7, 30, 60, 90] as const;
export type Horizon = (typeof HORIZONS)[number];

export function itemLines({ shortage, unit, neededOn, free }: ForecastItem): Line[] {
  return [
    { text: dots(`Не хватит ${formatNumber(shortage)} ${unit}`, formatDate(neededOn)), tone: "warn" },
    `Свободно сейчас ${formatNumber(free)} ${unit}`,
  ];
}

/** What could cover a repair, in words. */
export function optionText(option: SupplyOption, unit: string, { model }: ForecastRepair): string {
  const quantity = `${formatNumber(option.quantity)} ${unit}`;
  if (option.kind === "ORDER")
    return dots(quantity, option.inTime ? "уже учтён в прогнозе" : "позже срока ремонта");
  if (option.kind === "STOCK") return dots("Свободный остаток уже учтён", option.warehouse, quantity);
  return dots(`Аналог ${option.article}`, `применим к ${model}`, option.warehouse, quantity);
}

/** What a reservation can take at most: the repair needs no more, the source has no more. */
export function reserveLimit(
  row: IssueQueue["rows"][number] | undefined,
  source: IssueQueue["sources"][number] | undefined,
): number {
  return row && source ? Math.min(row.quantity, source.quantity) : 0;
}

export function reservable(text: string, limit: number): number | null {
  const quantity = parseDecimal(text);
  return quantity !== null && quantity > 0 && quantity <= limit ? quantity : null;
}

/** Where a part can be moved to. */
export const targetsFrom = (fromId: string, warehouses: readonly Warehouse[]) =>
  warehouses.filter(({ id, isActive }) => isActive && id !== fromId);

/** The lots that the source warehouse has and may issue, as choices. */
export function lotChoices(fromId: string, lots: readonly StockLot[]) {
  const movable = lots.flatMap(({ id, code, blockedAt, balances }) => {
    const balance = balances.find(({ warehouseId }) => warehouseId === fromId);
    if (blockedAt || !balance || balance.quantity <= 0) return [];
    return [{ value: id, label: dots(code, formatNumber(balance.quantity)) }];
  });
  return movable.length > 0 ? [{ value: "", label: "Без партии" }, ...movable] : [];
}

/** Whether a planned line waits for as much less as was reserved for it. */
export function isReservedSo(
  { items }: StockForecastAnswer,
  { lineId, quantity, expectedQuantity }: ReserveForecastStockInput,
): boolean {
  const row = items.flatMap(({ queue }) => queue?.rows ?? []).find(({ id }) => id === lineId);
  return (row?.quantity ?? 0) === round2(expectedQuantity - quantity);
}
