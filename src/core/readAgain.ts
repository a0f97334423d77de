import type { QueryClient, QueryKey } from "@tanstack/react-query";

/** Reads records again after a change, without ever failing. */
export async function readAgain(queries: QueryClient, queryKey: QueryKey): Promise<void> {
  // The library would wait for a first read that is under way, which may have seen the state before the change.
  await queries.cancelQueries({
    queryKey,
    type: "active",
    predicate: ({ state }) => state.data === undefined,
  });
  await queries.invalidateQueries({ queryKey }).catch(() => {});
}
