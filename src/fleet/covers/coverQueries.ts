/*
 * Builds the query for the list of dispatcher covers, read again every 30 seconds.
 */
import { at } from "@/core/at";
import { read } from "@/core/read";
import type { FleetDispatcherCoverList } from "./coverRecords";

export const dispatcherCovers = () =>
  read<FleetDispatcherCoverList>(["fleet", "dispatcher-covers"], at("fleet", "dispatcher-covers"), {
    refetchInterval: 30_000,
  });
