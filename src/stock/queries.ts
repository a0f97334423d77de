import { at } from "@/core/at";
import { read } from "@/core/read";
import type { StockCustody } from "@/model/parts/requestStockBodies";
import type { StockForecastAnswer } from "@/model/parts/stockForecast";
import type { StockLot } from "@/model/parts/stockLots";
import type { CatalogPart, StockRefill, StockRow, VehicleStock, Warehouse } from "@/model/parts/stockRecords";

/** What the signed-in user has in his vans. */
export const vehicleStock = () =>
  read<VehicleStock>(["stock", "vehicle"], at("stock", "vehicle"), { staleTime: 60_000 });

/** Parts of the company's catalog by name or article. */
export const partsFound = (text: string) =>
  read<CatalogPart[]>(["parts", "lookup", text], at("parts", "lookup"), { query: { q: text } });

/** What the company's warehouses hold, one row per part and warehouse. */
export const stockRows = () => read<StockRow[]>(["stock", "rows"], at("stock"));

/** The company's parts by name or article; without a text its whole catalog. */
export const companyParts = (text = "") =>
  read<CatalogPart[]>(["stock", "parts", text], at("parts"), text ? { query: { search: text } } : {});

export const warehouses = () => read<Warehouse[]>(["stock", "warehouses"], at("warehouses"));

/** What is below its minimum. */
export const lowStock = () => read<StockRow[]>(["stock", "low"], at("stock"), { query: { low: "1" } });

/** What the warehouses have of one part. */
export const partStock = (partId: string) =>
  read<StockRow[]>(["stock", "rows", "parts", partId], at("stock"), { query: { partIds: partId } });

/** What one warehouse has. */
export const warehouseStock = (warehouseId: string) =>
  read<StockRow[]>(["stock", "warehouse", warehouseId], at("stock"), { query: { warehouseId } });

/** Engineers' requests to fill up their vans that nobody has answered. */
export const pendingRefills = () =>
  read<StockRefill[]>(["stock", "refills", "PENDING"], at("stock", "refills"), {
    query: { status: "PENDING" },
  });

/** The answered ones as well. */
export const allRefills = () =>
  read<StockRefill[]>(["stock", "refills", "ALL"], at("stock", "refills"), { query: { status: "ALL" } });

/** Where the parts of a request, or of one follow-up visit, are. */
export const stockCustody = (requestId: string, visitId?: string) =>
  read<StockCustody>(
    ["requests", "stock-custody", requestId, ...(visitId ? [visitId] : [])],
    at("requests", requestId, "stock-custody"),
    visitId ? { query: { visitId } } : {},
  );

/** What the repairs planned for the next days will lack. */
export const stockForecast = (days: number) =>
  read<StockForecastAnswer>(["stock", "forecast", days], at("stock", "forecast"), { query: { days } });

/** The lots from which a part can be moved. */
export const lotsToMove = (partId: string) =>
  read<StockLot[]>(["stock", "forecast-transfer-lots", partId], at("stock", "lots"), { query: { partId } });
