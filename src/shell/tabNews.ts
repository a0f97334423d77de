import type { QueryClient } from "@tanstack/react-query";
import { freshFor } from "@/core/freshFor";

const TAB_FRESH_MS = 60_000;

/** Reads again what the tabs show, once it is old. Called whenever one of them comes to the front. */
export function readOldNews(queries: QueryClient): void {
  const isOld = freshFor(TAB_FRESH_MS);
  void queries.refetchQueries(
    { type: "active", stale: true, predicate: (query) => query.isStaleByTime(isOld(query)) },
    { cancelRefetch: false },
  );
}
