import { hashKey, type QueryClient, type QueryKey } from "@tanstack/react-query";

/**
 * Families of server data that show records of another one: a change of a request also moves it on the boards. Whoever
 * refreshes the whole family refreshes these as well.
 */
const SHOWN_IN: Readonly<Record<string, readonly QueryKey[]>> = {
  requests: [
    ["today"],
    ["dashboard"],
    ["engineer-days"],
    ["maintenance-plan"],
    ["equipment", "maintenance-due"],
  ],
};

/** Reads records again after a change, without ever failing. `but`: the record that is being read already. */
export async function readAgain(queries: QueryClient, queryKey: QueryKey, but?: QueryKey): Promise<void> {
  const [family, ...rest] = queryKey;
  const others = rest.length === 0 ? (SHOWN_IN[String(family)] ?? []) : [];
  await Promise.all([queryKey, ...others].map((key) => readOneAgain(queries, key, but)));
}

async function readOneAgain(queries: QueryClient, queryKey: QueryKey, but?: QueryKey): Promise<void> {
  const except = but && hashKey(but);
  // The library would wait for a first read that is under way, which may have seen the state before the change.
  await queries.cancelQueries({
    queryKey,
    type: "active",
    predicate: ({ state, queryHash }) => state.data === undefined && queryHash !== except,
  });
  await queries
    .invalidateQueries({ queryKey, predicate: ({ queryHash }) => queryHash !== except })
    .catch(() => {});
}
