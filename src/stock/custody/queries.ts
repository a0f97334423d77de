import { at } from "@/core/at";
import { read } from "@/core/read";
import type { LotSharingAnswer, StockLotCheck } from "@/model/parts/lotCheckBodies";
import type { StockReconciliationRecord } from "@/model/parts/requestStockBodies";

/** What was reserved for a request against what its engineer used. */
export const stockReconciliation = (id: string) =>
  read<StockReconciliationRecord>(
    ["requests", "stock-reconciliation", id],
    at("requests", id, "stock-reconciliation"),
  );

/** What factories ask the owner to check on the parts that were built in. */
export const lotChecks = (id: string) =>
  read<StockLotCheck[]>(["requests", id, "lot-checks"], at("requests", id, "lot-checks"));

/** Which factories see where the request's lots were built in. */
export const lotSharing = (id: string) =>
  read<LotSharingAnswer>(["requests", "lot-sharing", id], at("requests", id, "lot-sharing"));
