import { round2 } from "@/model/money/rounding";
import type { StockCustodyRow } from "@/model/parts/requestStockBodies";
import type { CatalogPart, VehicleStockRow } from "@/model/parts/stockRecords";
import { followUpPartKey } from "@/model/requests/followUpRules";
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

const quantityOf = (parts: readonly RequestPart[]) => parts.reduce((sum, { quantity }) => sum + quantity, 0);

/** The request's parts as far as its engineer has or still gets them: 0 of what he has given back. */
function partsLeft(parts: readonly RequestPart[], custody: readonly StockCustodyRow[]): RequestPart[] {
  const quantities = new Map<RequestPart, number>();
  for (const row of custody.filter(({ requestedReturn }) => requestedReturn > 0)) {
    const lines = parts.filter((part) => followUpPartKey(part) === followUpPartKey(row));
    // Planned after others of the kind were issued: what was given back is not of these.
    const toCome = lines.some(({ issuedAt }) => issuedAt) ? lines.filter(({ issuedAt }) => !issuedAt) : [];
    const others = lines.filter((part) => !toCome.includes(part));
    // Once the warehouse has taken them back, they may be gone from `reserved`, too: then the issued ones tell.
    const had = Math.max(
      Math.max(row.reserved, row.issued) - quantityOf(toCome),
      Math.min(row.issued, quantityOf(others)),
    );
    let left = Math.max(0, round2(had - row.requestedReturn));
    // Of two others of one part the later one keeps its quantity: it may have been planned after the return.
    for (const part of others.reverse()) {
      const quantity = Math.min(part.quantity, left);
      quantities.set(part, quantity);
      left = round2(left - quantity);
    }
  }
  return parts.map((part) => ({ ...part, quantity: quantities.get(part) ?? part.quantity }));
}

/** A row for each of the request's planned parts, also for those of which nothing is left. */
export function partsFromRequest(
  parts: readonly RequestPart[],
  custody: readonly StockCustodyRow[] = [],
): CompletePartRow[] {
  return partsLeft(parts, custody).map(({ id, warehouseName, name, article, quantity, unit }, index) => ({
    key: `r-${id ?? index}`,
    ...(id && { plannedPartId: id, plannedWarehouse: warehouseName ?? undefined }),
    name,
    article: article ?? "",
    quantity: withComma(quantity),
    filledWith: withComma(quantity),
    unit,
  }));
}

/** Without the parts of which nothing is left. A 0 that was typed stays, to be asked about. */
export const withoutEmpty = (rows: readonly CompletePartRow[]): CompletePartRow[] =>
  rows.filter(({ quantity, filledWith }) => !(quantity === "0" && filledWith === "0"));

/** Whether the engineer has named something else there: what he used instead does not leave with what he gives back. */
const isRenamed = (row: CompletePartRow, { name, article }: RequestPart) =>
  row.name !== name || row.article !== (article ?? "");

/** Rows with the quantities that the request fills in now, but for those that the engineer typed or took from his van. */
export function followingRequest(
  rows: readonly CompletePartRow[],
  parts: readonly RequestPart[],
  custody: readonly StockCustodyRow[] = [],
): CompletePartRow[] {
  const now = partsFromRequest(parts, custody);
  const followed = rows.map((row) => {
    const place = parts.findIndex(({ id }) => id && id === row.plannedPartId);
    const part = parts[place];
    if (!part || row.warehouseId || isRenamed(row, part)) return row;
    if (row.quantity !== filledQuantity(row, part)) return row;
    const { quantity, filledWith } = now[place]!;
    return { ...row, quantity, filledWith };
  });
  return withoutEmpty(followed);
}

/** Whether the engineer added the row himself, as `newKey` named it: empty, from the catalog or from his van. */
const isOwn = ({ key }: CompletePartRow) => /^[pcv]-/.test(key);

/** Drafts of earlier versions and reports that came back from the queue don't say it: it was what the request has. */
const filledQuantity = (row: CompletePartRow, part: RequestPart): string | undefined =>
  row.filledWith ?? (isOwn(row) ? undefined : withComma(part.quantity));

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
