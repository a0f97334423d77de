import { type QueryKey, queryOptions, type UseQueryOptions } from "@tanstack/react-query";
import { type ApiOptions, api } from "./api";

interface ReadOptions<T>
  extends Omit<UseQueryOptions<T, Error, T, QueryKey>, "queryKey" | "queryFn" | "select"> {
  /** A function where it depends on the time of each read. */
  query?: ApiOptions["query"] | (() => ApiOptions["query"]);
}

/**
 * Names a piece of server data once: its key, its path, its type. An empty answer becomes null: say
 * `read<T | null>` where that can happen.
 */
export function read<T>(queryKey: QueryKey, path: string, { query, ...options }: ReadOptions<T> = {}) {
  return queryOptions<T, Error, T, QueryKey>({
    ...options,
    queryKey,
    queryFn: async () => {
      await drawn();
      return (await api<T>(path, { query: typeof query === "function" ? query() : query })) ?? (null as T);
    },
  });
}

/** A new screen starts up to twenty reads at once. They begin when it stands, or they would hold up its picture. */
const drawn = () => new Promise((resolve) => setTimeout(resolve));
