import { queryOptions, experimental_streamedQuery as streamedQuery } from "@tanstack/react-query";
import { LIMITS } from "@/model/server/limits";
import { type ApiOptions, api } from "./api";
import { drawn } from "./read";

interface Page<Item> {
  items: Item[];
  total: number;
}

/**
 * As `read`, for a list that the server gives in pages, however many there are. The first page shows at once, the others
 * join it. A list read again is replaced once it is complete.
 */
export function readPages<Item>(queryKey: readonly unknown[], path: string, query: ApiOptions["query"]) {
  async function* pages(): AsyncGenerator<Page<Item>> {
    await drawn();
    let known = 0;
    for (let page = 1; ; page++) {
      const next = await api<Page<Item>>(path, {
        query: { ...query, page, pageSize: LIMITS.MAX_PAGE_SIZE },
      });
      yield next;
      known += next.items.length;
      if (next.items.length === 0 || known >= next.total) return;
    }
  }
  const initialValue: Page<Item> = { items: [], total: 0 };
  return queryOptions<Page<Item>, Error, Page<Item>, readonly unknown[]>({
    queryKey,
    queryFn: streamedQuery({
      streamFn: pages,
      refetchMode: "replace",
      initialValue,
      reducer: ({ items }, next: Page<Item>) => ({ items: [...items, ...next.items], total: next.total }),
    }),
  });
}
