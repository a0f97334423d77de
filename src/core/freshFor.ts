interface Read {
  state: { dataUpdatedAt: number };
}

/**
 * How long what was read counts as fresh, as a query's `staleTime`. What was read "in the future", by a clock that has
 * been set right since, never does.
 */
export const freshFor =
  (ms: number) =>
  ({ state }: Read): number =>
    state.dataUpdatedAt > Date.now() ? Number.NEGATIVE_INFINITY : ms;
