import type { QueryClient, QueryKey } from "@tanstack/react-query";

/** Puts what a change answered in place of a record. A read that began earlier must not bring the old one back. */
export function putAnswer<T>(queries: QueryClient, queryKey: QueryKey, answer: T): void {
  // A sign-out empties the cache: a late answer is not for whoever signs in next.
  if (!queries.getQueryState(queryKey)) return;
  queries.cancelQueries({ queryKey, exact: true }).catch(() => {});
  queries.setQueryData(queryKey, answer);
}
