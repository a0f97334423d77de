import { round2 } from "@/model/money/rounding";
import type { PlannedPartsInput } from "@/model/parts/requestStockBodies";
import type { CatalogPart, StockRow, Warehouse } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { parseDecimal, withComma } from "@/model/text/decimals";

export type ChosenPart = Pick<CatalogPart, "id" | "article" | "name" | "unit">;

type OpenLine = RequestPart & { partId: string };

/** The request's catalog parts that the warehouse has not issued yet. */
const openLines = (parts: readonly RequestPart[]) =>
  parts.filter((part): part is OpenLine => !!part.partId && !part.issuedAt);

const CHOICES_SHOWN = 20;

/** What can be chosen: what the search found, or without one what the request already needs. */
export function partChoices(
  search: string,
  found: readonly CatalogPart[] | undefined,
  parts: readonly RequestPart[],
): ChosenPart[] {
  const choices = search
    ? (found ?? []).filter(({ isActive }) => isActive)
    : openLines(parts).map(({ partId, article, name, unit }) => {
        return { id: partId, article: article ?? "", name, unit };
      });
  return choices.slice(0, CHOICES_SHOWN);
}

const linesOf = (partId: string, parts: readonly RequestPart[]) =>
  openLines(parts).filter((line) => line.partId === partId);

/** The part's line that own stock is held for. */
export const ownStockLine = (partId: string, parts: readonly RequestPart[]) =>
  linesOf(partId, parts).find(({ source }) => source === "STOCK");

/** What the form begins with when a part is chosen: as the request has it. */
export function presetFor(partId: string, parts: readonly RequestPart[]) {
  const line = ownStockLine(partId, parts) ?? linesOf(partId, parts)[0];
  return {
    quantity: line ? withComma(line.quantity) : "1",
    warehouseId: line?.source === "STOCK" ? line.warehouseId : null,
    lotId: line?.lotId ?? null,
  };
}

export function typedQuantity(text: string): number | null {
  const quantity = parseDecimal(text);
  return quantity !== null && quantity > 0 ? quantity : null;
}

/** Stock of an inactive warehouse is not offered. */
export const offeredRows = (rows: readonly StockRow[], warehouses: readonly Warehouse[]) =>
  rows.filter(({ warehouse }) => warehouses.some(({ id, isActive }) => isActive && id === warehouse.id));

/** What can be reserved: what is free, and what the request already holds there, since its line is replaced. */
export function reservableFrom(row: StockRow, parts: readonly RequestPart[]): number {
  const own = ownStockLine(row.part.id, parts);
  return Math.max(0, round2(row.available + (own?.warehouseId === row.warehouse.id ? own.quantity : 0)));
}

export interface Reservation {
  partId: string;
  warehouseId: string;
  lotId: string | null;
  quantity: number;
}

const isPlacedSo = (line: RequestPart, { partId, warehouseId, lotId }: Reservation) =>
  line.source === "STOCK" &&
  line.partId === partId &&
  line.warehouseId === warehouseId &&
  (line.lotId ?? null) === lotId;

/** Whether a line of the request is this reservation. */
export const isReservation = (line: RequestPart, reservation: Reservation) =>
  isPlacedSo(line, reservation) && line.quantity === reservation.quantity;

/** The line that a reservation takes the place of: the one it repeats, else the part's only one. */
function replacedLine(reservation: Reservation, parts: readonly RequestPart[]) {
  const lines = linesOf(reservation.partId, parts);
  const same = lines.find((line) => isPlacedSo(line, reservation));
  return same ?? (lines.length === 1 ? lines[0] : undefined);
}

/** The request's planned parts as they are, to be sent with others: the server replaces the whole list. */
export const keptPlan = (parts: readonly RequestPart[]): PlannedPartsInput["parts"] =>
  openLines(parts).map(({ partId, source, warehouseId, quantity, lotId }) => ({
    partId,
    warehouseId: source === "STOCK" ? warehouseId : null,
    quantity,
    ...(lotId && { lotId }),
  }));

/** The request's planned parts with the reservation among them. */
export function plannedWith(
  reservation: Reservation,
  parts: readonly RequestPart[],
): PlannedPartsInput["parts"] {
  const replaced = replacedLine(reservation, parts);
  const { lotId, ...line } = reservation;
  return [...keptPlan(parts.filter((known) => known !== replaced)), { ...line, ...(lotId && { lotId }) }];
}
