import { useState } from "react";

/** A query, or whatever else can be read again. */
export interface Refreshable {
  refetch(): Promise<unknown>;
}

/** Pulling down reads these again. Its spinner turns for the pull alone, not for a refresh behind the user's back. */
export function usePull(sources: readonly Refreshable[]) {
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = () => {
    setRefreshing(true);
    Promise.allSettled(sources.map((source) => source.refetch())).then(() => setRefreshing(false));
  };
  return { refreshing, onRefresh };
}
