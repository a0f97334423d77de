import { type QueryClient, type QueryKey, queryOptions, type UseQueryOptions } from "@tanstack/react-query";
import { type ApiOptions, api } from "./api";
import { freshFor } from "./freshFor";

interface ReadOptions<T>
  extends Pick<ApiOptions, "judge">,
    Omit<UseQueryOptions<T, Error, T, QueryKey>, "queryKey" | "queryFn" | "select" | "staleTime"> {
  /** A function where it depends on the time of each read. */
  query?: ApiOptions["query"] | (() => ApiOptions["query"]);
  /** Reads an answer that may be anything; fails when it can't. */
  parse?(answer: unknown): T;
  /** Hears of each read that fails. */
  failed?(failure: unknown, queries: QueryClient): void;
  /** In milliseconds. */
  staleTime?: number;
}

/**
 * Names a piece of server data once: its key, its path, its type. An empty answer becomes null: say
 * `read<T | null>` where that can happen.
 */
export function read<T>(
  queryKey: QueryKey,
  path: string,
  { query, parse, judge, failed, staleTime, ...options }: ReadOptions<T> = {},
) {
  return queryOptions<T, Error, T, QueryKey>({
    ...options,
    ...(staleTime !== undefined && { staleTime: freshFor(staleTime) }),
    queryKey,
    queryFn: async ({ client }) => {
      await drawn();
      const known = client.getQueryData(queryKey);
      const asked = typeof query === "function" ? query() : query;
      const answer = await api<T>(path, { query: asked, judge, known }).catch((failure) => {
        failed?.(failure, client);
        throw failure;
      });
      return parse ? parse(answer) : (answer ?? (null as T));
    },
  });
}

/** A new screen starts up to twenty reads at once. They begin when it stands, or they would hold up its picture. */
export const drawn = () => new Promise((resolve) => setTimeout(resolve));
