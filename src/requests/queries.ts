import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ExchangeFilter } from "@/model/exchange/exchange";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListPage } from "@/model/requests/requestList";
import { LIMITS } from "@/model/server/limits";

export const requestDetail = (id: string) =>
  read<RequestDetail>(["requests", "detail", id], at("requests", id));

/** Where a copy of the last minutes will do: for cards fetched ahead, or many at once. */
export const recentRequestDetail = (id: string) => ({ ...requestDetail(id), staleTime: 5 * 60_000 });

interface PageOptions {
  exchange?: ExchangeFilter | null;
  pageSize?: number;
}

const page = (key: unknown[], status: RequestStatus[], options: PageOptions = {}) =>
  read<RequestListPage>(["requests", ...key], at("requests"), {
    query: { status, pageSize: LIMITS.MAX_PAGE_SIZE, ...options },
  });

const ACTIVE: RequestStatus[] = ["ASSIGNED", "IN_PROGRESS", "ON_OBJECT", "COMPLETED_BY_ENGINEER"];

/** What is under way. Drafts belong to those who create requests. */
export const activeRequests = (withDrafts: boolean, exchange: ExchangeFilter | null = null) =>
  page(["active", withDrafts, exchange], withDrafts ? ["DRAFT", ...ACTIVE] : ACTIVE, { exchange });

export const recentlyDone = () => page(["done-recent"], ["COMPLETED_BY_ENGINEER", "CLOSED"]);

export const archivedRequests = () => page(["archive"], ["CLOSED", "CANCELLED"], { pageSize: 50 });
