import type { QueryCacheNotifyEvent, QueryClient } from "@tanstack/react-query";
import {
  type PersistedClient,
  type Persister,
  persistQueryClientRestore,
  persistQueryClientSave,
} from "@tanstack/react-query-persist-client";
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

/** Works something out once for each piece of server data: in the cache these never change, they are replaced. */
function oncePer<D extends object, T>(make: (data: D) => T): (data: D) => T {
  const made = new WeakMap<D, T>();
  return (data) => {
    const known = made.get(data) ?? make(data);
    made.set(data, known);
    return known;
  };
}

const withoutExternal = oncePer(({ externalRepairs: _, ...kept }: { externalRepairs: unknown }) => kept);

/** What other organisations did to a machine is shown to the user, never written to his phone. */
function withoutExternalRepairs(query: SavedQuery): SavedQuery {
  const [family, kind] = query.queryKey;
  const { data } = query.state;
  if (family !== "equipment" || kind !== "history") return query;
  if (typeof data !== "object" || data === null || !("externalRepairs" in data)) return query;
  return { ...query, state: { ...query.state, data: withoutExternal(data) } };
}

const encoder = new TextEncoder();
const toBytes = (value: unknown) => encoder.encode(JSON.stringify(value));
const dataBytes = oncePer<object, Uint8Array<ArrayBuffer>>(toBytes);

/** The JSON of an object up to a last field, whose value follows. */
const upTo = (field: string, others: object) =>
  encoder.encode(`${JSON.stringify(others).slice(0, -1)},"${field}":`);

/** Taps and keys get their turn after so long. */
const LONGEST_WORK_MS = 8;

/**
 * The file's content. Written out as a whole, hundreds of saved cards would hold up the screen for most of a second,
 * so each is written out once, after a rest where need be, and its bytes are kept for the next time.
 */
async function contentOf({ clientState, ...about }: PersistedClient): Promise<Uint8Array<ArrayBuffer>> {
  const { queries, ...others } = clientState;
  const pieces = [upTo("clientState", about), upTo("queries", others), encoder.encode("[")];
  let since = Date.now();
  for (const [index, { state, ...query }] of queries.entries()) {
    const { data, ...rest } = state;
    if (index > 0) pieces.push(encoder.encode(","));
    pieces.push(upTo("state", query), upTo("data", rest));
    pieces.push(typeof data === "object" && data ? dataBytes(data) : toBytes(data));
    pieces.push(encoder.encode("}}"));
    if (Date.now() - since >= LONGEST_WORK_MS) {
      await new Promise((rested) => setTimeout(rested));
      since = Date.now();
    }
  }
  pieces.push(encoder.encode("]}}"));
  return joined(pieces);
}

function joined(pieces: Uint8Array<ArrayBuffer>[]): Uint8Array<ArrayBuffer> {
  const all = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0));
  let end = 0;
  for (const piece of pieces) {
    all.set(piece, end);
    end += piece.length;
  }
  return all;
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
  const copy = latest && cleanForDisk(latest);
  afterFileWork(async () => writeText(file(), copy ? await contentOf(copy) : "null"));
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

/** Keeps the user's copy up to date, after putting what it holds into the cache. Gives the function that ends it. */
export function keepOfflineCopy(queryClient: QueryClient, userId: string): () => void {
  const attached = { queryClient, persister: offlineCopy, buster: userId };
  let ended = false;
  let waiting = false;
  let unsubscribe = () => {};
  const save = () => {
    waiting = false;
    if (ended) return;
    const dehydrateOptions = { shouldDehydrateQuery: (query: KeptQuery) => keepQuery(query) };
    void persistQueryClientSave({ ...attached, dehydrateOptions });
  };
  const changed = ({ type }: QueryCacheNotifyEvent) => {
    if (waiting || !["added", "removed", "updated"].includes(type)) return;
    // One look at the cache for all changes of a moment: a refresh of a family changes hundreds of records.
    waiting = true;
    setTimeout(save);
  };
  persistQueryClientRestore({ ...attached, maxAge: MAX_AGE })
    .catch(() => {})
    .then(() => {
      if (!ended) unsubscribe = queryClient.getQueryCache().subscribe(changed);
    });
  return () => {
    ended = true;
    unsubscribe();
  };
}
