/*
 * Reads a list of three one-item pages through a mocked api, and records what the cache shows at
 * the moment of each request, so that the order of showing and asking can be checked.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { api } from "./api";
import { OfflineError } from "./errors";
import { readPages } from "./readPages";

vi.mock("./api", () => ({ api: vi.fn() }));

test("the first page shows at once, the others join it, and a list read again doubles nothing", async () => {
  const queries = new QueryClient();
  const list = { ...readPages<number>(["machines"], "/machines", {}), retry: false };
  const shown = () => queries.getQueryData<{ items: number[] }>(["machines"])?.items;
  const seen: unknown[] = [];
  let isBroken = true;
  vi.mocked(api).mockImplementation(async (_path, { query } = {}) => {
    seen.push(shown());
    if (query?.page === 2 && isBroken) throw new OfflineError();
    return { items: [Number(query?.page)], total: 3 };
  });
  await expect(queries.fetchQuery(list)).rejects.toThrow();
  expect(shown()).toEqual([1]);
  isBroken = false;
  await queries.fetchQuery(list);
  expect(shown()).toEqual([1, 2, 3]);
  await queries.fetchQuery({ ...list, staleTime: 0 });
  expect(shown()).toEqual([1, 2, 3]);
  // The failed run asks twice, seeing nothing and then [1]. The second run sees the old [1] at all
  // three requests, as a list read again is replaced only when complete; so does the third with
  // [1, 2, 3].
  expect(seen).toEqual([undefined, [1], [1], [1], [1], [1, 2, 3], [1, 2, 3], [1, 2, 3]]);
});
