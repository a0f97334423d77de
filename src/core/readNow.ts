import { CancelledError, type QueryClient, type QueryKey, type UseQueryOptions } from "@tanstack/react-query";

/** A piece of server data, as `read` names it. */
export type Query<T> = UseQueryOptions<T, Error, T, QueryKey>;

/**
 * Reads a record from the server now, with one try. Never gives what a read that began before has seen, unless it
 * `mayJoin` a first one. When the line fails, the library goes on trying for the screens that show the record.
 */
export async function readNow<T>(queries: QueryClient, query: Query<T>, mayJoin = false): Promise<T> {
  const cache = queries.getQueryCache();
  const record = cache.build<T, Error, T, QueryKey>(queries, queries.defaultQueryOptions(query));
  // The library would join a first read that is under way.
  if (record.state.data === undefined && !mayJoin) await record.cancel({ revert: true });
  const read = new Promise<T>((resolve, reject) => {
    const stop = cache.subscribe((event) => {
      if (event.type === "updated" && event.query === record && event.action.type === "failed")
        reject(event.action.error);
    });
    record
      .fetch(queries.defaultQueryOptions(query), { cancelRefetch: true })
      .then(resolve, reject)
      .finally(stop);
  });
  return read.catch((failure) => {
    // Another reading has taken the place of this one, and is as new.
    const isReplaced = failure instanceof CancelledError && cache.get(record.queryHash) === record;
    if (isReplaced && record.state.fetchStatus !== "idle") return record.fetch();
    throw failure;
  });
}
