import { type QueryClient, queryOptions, useQuery } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { freshFor } from "@/core/freshFor";
import { documentFile, readJson, writeText } from "@/device/files";
import type { CatalogPart } from "@/model/parts/stockRecords";
import type { WorkType } from "@/model/templates/templates";

// Copies of the company's catalogs, one file per user, so that forms find parts and works without a network.

const FRESH_MS = 6 * 60 * 60_000;

interface Copy<Item> {
  savedAt: number;
  items: Item[];
}

async function savedCopy<Item>(uri: string): Promise<Copy<Item> | null> {
  const stored = (await readJson(uri)) as Partial<Copy<Item>> | null;
  return typeof stored?.savedAt === "number" && Array.isArray(stored.items) ? (stored as Copy<Item>) : null;
}

/** The copy on the phone while it is fresh, else the server's list, else the copy however old it is. */
export async function readCatalog<Item>(uri: string, ask: () => Promise<Item[]>): Promise<Item[]> {
  const copy = await savedCopy<Item>(uri);
  const age = copy ? Date.now() - copy.savedAt : -1;
  if (copy && age >= 0 && age < FRESH_MS) return copy.items;
  try {
    const items = await ask();
    // Without room for a copy the list is still good for now.
    await writeText(uri, JSON.stringify({ savedAt: Date.now(), items })).catch(() => {});
    return items;
  } catch (failure) {
    if (copy) return copy.items;
    throw failure;
  }
}

const catalog = <Item>(name: string, file: string, userId: string | undefined, ask: () => Promise<Item[]>) =>
  queryOptions({
    queryKey: ["offline", name, userId],
    queryFn: () => readCatalog(documentFile(`${file}-${userId}.json`), ask),
    enabled: userId !== undefined,
    staleTime: freshFor(FRESH_MS),
    retry: false,
  });

/** The company's parts, as this user last got them. */
export const offlineParts = (userId: string | undefined) =>
  catalog("parts", "parts-catalog", userId, () =>
    api<CatalogPart[]>(at("parts", "lookup"), { query: { all: 1 } }),
  );

/** The company's work types, retired ones among them. */
export const offlineWorkTypes = (userId: string | undefined) =>
  catalog("work-types", "work-types", userId, () => api<WorkType[]>(at("work-types")));

/** Copies both while there is a network: it may be gone by the time he looks for a part or a work. */
export function copyCatalogs(queries: QueryClient, userId: string): void {
  void queries.prefetchQuery(offlineParts(userId));
  void queries.prefetchQuery(offlineWorkTypes(userId));
}

export const useOfflineParts = (userId: string | undefined) => useQuery(offlineParts(userId));
export const useOfflineWorkTypes = (userId: string | undefined) => useQuery(offlineWorkTypes(userId));
