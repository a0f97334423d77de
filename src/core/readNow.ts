import type { QueryClient, QueryKey, UseQueryOptions } from "@tanstack/react-query";
import { freshFor } from "./freshFor";

/** A piece of server data, as `read` names it. */
export type Query<T> = UseQueryOptions<T, Error, T, QueryKey>;

/** Reads a record from the server now. Never joins a read that began before, nor waits for its retries. */
export async function readNow<T>(queries: QueryClient, query: Query<T>): Promise<T> {
  await queries.cancelQueries({ queryKey: query.queryKey, exact: true });
  return queries.fetchQuery({ ...query, staleTime: freshFor(0), retry: false });
}
