import type { QueryClient, QueryKey } from "@tanstack/react-query";

/** Puts what a change answered in place of a record. A read that began earlier must not bring the old one back. */
export function putAnswer<T>(queries: QueryClient, queryKey: QueryKey, answer: T): void {
  queries.cancelQueries({ queryKey, exact: true }).catch(() => {});
  queries.setQueryData(queryKey, answer);
}
