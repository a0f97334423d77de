import type { PersistedClient, Persister } from "@tanstack/react-query-persist-client";
import { documentFile, readJson, removeDownloads, removeFile, writeText } from "@/device/files";

/** The families of server data that stay readable without a network. */
export const PERSISTED_QUERY_ROOTS = ["requests", "users", "equipment", "service-campaigns"];
export const MAX_AGE = 7 * 86_400_000;
/** Update packages survive the clearing of the cache folder. */
export const UPDATE_PREFIX = "kalvor-update-";
const WRITE_DELAY_MS = 2000;

type SavedQuery = PersistedClient["clientState"]["queries"][number];
type KeptQuery = Pick<SavedQuery, "queryKey"> & {
  state: Pick<SavedQuery["state"], "data" | "dataUpdatedAt">;
};

export function keepQuery({ queryKey, state }: KeptQuery, now = Date.now()): boolean {
  return (
    PERSISTED_QUERY_ROOTS.includes(String(queryKey[0])) &&
    state.data !== undefined &&
    state.dataUpdatedAt > 0 &&
    now - state.dataUpdatedAt <= MAX_AGE
  );
}

/** A copy that reads as successfully loaded data and holds nothing that may not lie on a phone. */
export function cleanForDisk(snapshot: PersistedClient): PersistedClient {
  const queries = snapshot.clientState.queries.map((query) => withoutExternalRepairs(withoutFailure(query)));
  return { ...snapshot, clientState: { ...snapshot.clientState, queries } };
}

function withoutFailure(query: SavedQuery): SavedQuery {
  if (query.state.status !== "error" || query.state.data === undefined) return query;
  const clean = { error: null, errorUpdatedAt: 0, fetchFailureCount: 0, fetchFailureReason: null };
  return { ...query, state: { ...query.state, status: "success", ...clean } };
}

/** What other organisations did to a machine is shown to the user, never written to his phone. */
function withoutExternalRepairs(query: SavedQuery): SavedQuery {
  const [family, kind] = query.queryKey;
  const { data } = query.state;
  if (family !== "equipment" || kind !== "history") return query;
  if (typeof data !== "object" || data === null || !("externalRepairs" in data)) return query;
  const { externalRepairs: _, ...kept } = data;
  return { ...query, state: { ...query.state, data: kept } };
}

const file = () => documentFile("query-cache.json");

let latest: PersistedClient | null = null;
let timer: ReturnType<typeof setTimeout> | null = null;
let fileWork: Promise<void> = Promise.resolve();

function afterFileWork(work: () => Promise<unknown>): Promise<void> {
  fileWork = fileWork.then(work).then(
    () => {},
    () => {},
  );
  return fileWork;
}

function writeLatest(): void {
  timer = null;
  const text = JSON.stringify(latest && cleanForDisk(latest));
  afterFileWork(() => writeText(file(), text));
}

/** Deletes the copy and the loose files of the cache folder. Never fails. */
export async function clearOfflineCache(): Promise<void> {
  if (timer) clearTimeout(timer);
  timer = null;
  latest = null;
  await afterFileWork(() => removeFile(file()));
  await removeDownloads([UPDATE_PREFIX]).catch(() => {});
}

export const offlineCopy: Persister = {
  persistClient(snapshot) {
    latest = snapshot;
    timer ??= setTimeout(writeLatest, WRITE_DELAY_MS);
  },
  restoreClient: async () => ((await readJson(file())) as PersistedClient | null) ?? undefined,
  removeClient: clearOfflineCache,
};
