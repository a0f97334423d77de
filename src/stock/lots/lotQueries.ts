import { at } from "@/core/at";
import { read } from "@/core/read";
import type { StockLotsQuery } from "@/model/parts/lotBodies";
import type { SharedLotInstallation } from "@/model/parts/sharedLots";
import type { QuarantineQueue, StockLot } from "@/model/parts/stockLots";
import type { LotTask } from "./lotRules";

const TASK_QUERIES: Record<LotTask, StockLotsQuery> = {
  overdue: { overdueSettlements: "1" },
  escalated: { escalatedSettlements: "1" },
  review: { supplierTasks: "review" },
  rework: { supplierTasks: "rework" },
};

/** The lots whose returns to suppliers wait for somebody. */
export const lotsToSettle = (task: LotTask) =>
  read<StockLot[]>(["stock", "settlements", task], at("stock", "lots"), { query: TASK_QUERIES[task] });

export const quarantine = () => read<QuarantineQueue>(["stock", "quarantine"], at("stock", "quarantine"));

export const stockLots = (code: string, partId: string | undefined, returnsOnly: boolean) =>
  read<StockLot[]>(["stock", "lots", partId, code, returnsOnly], at("stock", "lots"), {
    query: { partId, code, supplierReturns: returnsOnly ? "1" : undefined },
  });

/** Where other companies have built parts of a lot in, as far as they let this factory know. */
export const sharedInstallations = (code: string) =>
  read<SharedLotInstallation[]>(["stock", "shared-installations", code], at("stock", "lots", "shared"), {
    query: { code },
  });
