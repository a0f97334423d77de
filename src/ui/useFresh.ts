import { type QueryKey, type UseQueryOptions, useQuery } from "@tanstack/react-query";
import { useState } from "react";

/**
 * A record to fill a form with, read anew for it: a form that sends all its fields without a version would undo what
 * colleagues have changed since the copy in hand.
 */
export function useFresh<T>(record: UseQueryOptions<T, Error, T, QueryKey>) {
  const { data, error, isFetching, isFetchedAfterMount, isSuccess, refetch } = useQuery({
    ...record,
    refetchOnMount: "always",
  });
  const [isFresh, setFresh] = useState(false);
  if (!isFresh && isSuccess && isFetchedAfterMount) setFresh(true);
  return { data: isFresh ? data : undefined, error, isFetching, isLoading: !isFresh && isFetching, refetch };
}
