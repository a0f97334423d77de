/*
 * Stores a query result of a chosen age, fetches it again with thirty minutes of `freshFor`, and
 * tells by the calls of `queryFn` whether the stored one was used.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { freshFor } from "./freshFor";

// One minute lies within the thirty and an hour beyond them; a time ahead of the clock gets minus
// infinity and is read again.
test.each([
  ["a minute ago", -60_000, false],
  ["an hour ago", -3_600_000, true],
  ["in the future, by a clock that was set right since", 3_600_000, true],
])("what was read %s: %i ms, read again: %s", async (_, ago, isReadAgain) => {
  const queries = new QueryClient();
  queries.setQueryData(["requests"], "old", { updatedAt: Date.now() + ago });
  const queryFn = vi.fn(async () => "new");
  await queries.fetchQuery({ queryKey: ["requests"], queryFn, staleTime: freshFor(30 * 60_000) });
  expect(queryFn).toHaveBeenCalledTimes(isReadAgain ? 1 : 0);
});
