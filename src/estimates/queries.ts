import { at } from "@/core/at";
import { read } from "@/core/read";
import type { RepairCostsRecord } from "@/finance/repairCosts";
import type { Estimate } from "./estimateRecords";

/** A request's estimates and repair options, the newest first. */
export const requestEstimates = (requestId: string) =>
  read<Estimate[]>(["estimates", requestId], at("requests", requestId, "estimates"));

/** What a repair was planned to cost the service, and what it did cost. */
export const repairCosts = (requestId: string) =>
  read<RepairCostsRecord>(["requests", requestId, "repair-costs"], at("requests", requestId, "repair-costs"));
