import type { QueryClient } from "@tanstack/react-query";
import { at } from "@/core/at";
import { read } from "@/core/read";
import { readNow } from "@/core/readNow";
import type { ExchangeFilter } from "@/model/exchange/exchange";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListPage } from "@/model/requests/requestList";
import { LIMITS } from "@/model/server/limits";
import { markGone, saysGone } from "./goneRequest";
import { requestPage } from "./requestPage";

export const requestDetail = (id: string) => {
  const queryKey = ["requests", "detail", id];
  return read<RequestDetail>(queryKey, at("requests", id), {
    failed: (failure, queries) => saysGone(failure) && markGone(queries, queryKey),
  });
};

/** Reads a request once more, now: its version may have changed since. */
export const readRequest = (queries: QueryClient, id: string): Promise<RequestDetail> =>
  readNow(queries, requestDetail(id));

export const RECENT_MS = 5 * 60_000;
export const isRecent = (readAt = 0) => Math.abs(Date.now() - readAt) < RECENT_MS;

/** Where a copy of the last minutes will do, whatever was refreshed since: for many cards at once. */
export const recentRequestDetail = (id: string) => ({
  ...requestDetail(id),
  enabled: ({ state }: { state: { dataUpdatedAt: number } }) => !isRecent(state.dataUpdatedAt),
});

interface PageOptions {
  exchange?: ExchangeFilter | null;
  pageSize?: number;
}

const page = (key: unknown[], status: RequestStatus[], options: PageOptions = {}) =>
  read<RequestListPage>(["requests", ...key], at("requests"), {
    query: { status, pageSize: LIMITS.MAX_PAGE_SIZE, ...options },
    parse: requestPage,
  });

const ACTIVE: RequestStatus[] = ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT", "COMPLETED_BY_ENGINEER"];

/** What is under way. Drafts belong to those who create requests. */
export const activeRequests = (withDrafts: boolean, exchange: ExchangeFilter | null = null) =>
  page(["active", withDrafts, exchange], withDrafts ? ["DRAFT", ...ACTIVE] : ACTIVE, { exchange });

export const recentlyDone = () => page(["done-recent"], ["COMPLETED_BY_ENGINEER", "CLOSED"]);

export const archivedRequests = () => page(["archive"], ["CLOSED", "CANCELLED"], { pageSize: 50 });

/** The names of what has failed on a machine before. */
export const failedUnits = (equipmentId: string) =>
  read<string[]>(["requests", "failed-units", equipmentId], at("requests", "failed-units"), {
    query: { equipmentId },
    staleTime: 10 * 60_000,
  });
