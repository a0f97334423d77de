import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CatalogPart, StockRow, VehicleStock } from "@/model/parts/stockRecords";

/** What the signed-in user has in his vans. */
export const vehicleStock = () =>
  read<VehicleStock>(["stock", "vehicle"], at("stock", "vehicle"), { staleTime: 60_000 });

/** Parts of the company's catalog by name or article. */
export const partsFound = (text: string) =>
  read<CatalogPart[]>(["parts", "lookup", text], at("parts", "lookup"), { query: { q: text } });

/** What the company's warehouses hold, one row per part and warehouse. */
export const stockRows = () => read<StockRow[]>(["stock", "rows"], at("stock"));
