import type { CatalogPart, VehicleStockRow } from "@/model/parts/stockRecords";
import type { RequestPart } from "@/model/requests/requestDetail";
import { parseDecimal, withComma } from "@/model/text/decimals";
import type { CompletePartRow } from "./reportDraft";

/** In the order in which a row offers them. */
export const UNITS = ["шт", "компл", "м", "кг", "л"] as const;

/** Names a new row after where it comes from: typed by hand, from the catalog, from the van. */
export const newKey = (origin: "p" | "c" | "v", rows: readonly unknown[]): string =>
  `${origin}-${Date.now()}-${rows.length}`;

export const emptyPart = (key: string): CompletePartRow => ({
  key,
  name: "",
  article: "",
  quantity: "1",
  unit: "шт",
});

/** Rows without a name and an article are neither checked nor sent. */
export const isPartTouched = ({ name, article }: CompletePartRow): boolean =>
  !!(name.trim() || article.trim());

/** The request's planned parts as the rows that the form begins with. */
export function partsFromRequest(parts: readonly RequestPart[]): CompletePartRow[] {
  return parts.map(({ id, warehouseName, name, article, quantity, unit }, index) => ({
    key: `r-${id ?? index}`,
    ...(id && { plannedPartId: id, plannedWarehouse: warehouseName ?? undefined }),
    name,
    article: article ?? "",
    quantity: withComma(quantity),
    unit,
  }));
}

export const partFromCatalog = (
  { id, name, article, unit }: Pick<CatalogPart, "id" | "name" | "article" | "unit">,
  key: string,
): CompletePartRow => ({ ...emptyPart(key), name, article, unit, partId: id, vehicleNote: "Из справочника" });

type StockRow = Pick<VehicleStockRow, "warehouse" | "part" | "available">;

const inVehicle = ({ warehouse, part, available }: StockRow) => ({
  warehouseId: warehouse.id,
  partId: part.id,
  vehicleNote: `Из машины «${warehouse.name}» · в наличии ${withComma(available)} ${part.unit}`,
});

export function partFromVehicle(stock: StockRow, key: string): CompletePartRow {
  const { name, article, unit } = stock.part;
  return { ...emptyPart(key), name, article, unit, ...inVehicle(stock) };
}

/** Takes a typed part out of the van; what was typed stays. */
export const takeFromVehicle = (row: CompletePartRow, stock: StockRow): CompletePartRow => ({
  ...row,
  ...inVehicle(stock),
});

/** What the van has of a part that was typed by hand. */
export function vehicleMatch<S extends StockRow>(row: CompletePartRow, stock: readonly S[]): S | null {
  const article = row.article.trim().toLowerCase();
  if (row.warehouseId || !article) return null;
  return (
    stock.find(({ part, available }) => available > 0 && part.article.trim().toLowerCase() === article) ??
    null
  );
}

/** The van's stock that a row is taken from. */
export const linkedStock = <S extends StockRow>(row: CompletePartRow, stock: readonly S[]): S | undefined =>
  stock.find(({ warehouse, part }) => warehouse.id === row.warehouseId && part.id === row.partId);

/** How much more a row takes than the van has. */
export function vehicleShortfall(row: CompletePartRow, stock: readonly StockRow[]): number | null {
  if (!row.warehouseId || !row.partId) return null;
  const missing = (parseDecimal(row.quantity) ?? 0) - (linkedStock(row, stock)?.available ?? 0);
  return missing > 0 ? Math.round(missing * 100) / 100 : null;
}
