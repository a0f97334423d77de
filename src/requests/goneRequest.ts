import type { QueryClient, QueryKey } from "@tanstack/react-query";
import { ApiError } from "@/core/errors";
import type { RequestDetail } from "@/model/requests/requestDetail";

/** The saved card of a request that the server no longer gives its user. Only reading it again ends that. */
type Gone = { gone?: true };

export const isGone = (request: RequestDetail | undefined): boolean => !!(request as Gone | undefined)?.gone;

/** Marks a saved card. It counts as read when it was. */
export function markGone(queries: QueryClient, queryKey: QueryKey): void {
  queries.setQueryData(queryKey, (known?: object) => known && { ...known, gone: true }, {
    updatedAt: queries.getQueryState(queryKey)?.dataUpdatedAt,
  });
}

/** By the code: a blocked company and whoever answers in the platform's place say 403 and 404 as well. */
export const saysGone = (failure: unknown): boolean =>
  failure instanceof ApiError && ["NOT_FOUND", "FORBIDDEN", "NOT_ASSIGNEE"].includes(failure.code);
