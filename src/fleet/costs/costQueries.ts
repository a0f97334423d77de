import { at } from "@/core/at";
import { read } from "@/core/read";
import type { CostMonths, FleetCostReport, FleetFailureReport } from "./costRecords";

const RETRY_MS = 30_000;

/** Without an answer it is asked for again and again: the screen promises it for when the network is back. */
const ofPeriod =
  <T>(name: string, ...path: string[]) =>
  (months: CostMonths) =>
    read<T>(["fleet-costs", name, months], at("fleet-costs", ...path), {
      query: { months },
      refetchInterval: ({ state }) => (state.data === undefined ? RETRY_MS : false),
    });

export const fleetCosts = ofPeriod<FleetCostReport>("fleet");
export const fleetFailures = ofPeriod<FleetFailureReport>("failures", "failures");
