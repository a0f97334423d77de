import type { QueryCacheNotifyEvent, QueryClient, QueryKey } from "@tanstack/react-query";
import {
  type PersistedClient,
  type Persister,
  persistQueryClientRestore,
  persistQueryClientSave,
} from "@tanstack/react-query-persist-client";
import { documentFile, readJson, removeDownloads, removeFile, writeText } from "@/device/files";
import { inOrder } from "@/device/inOrder";
import { rests } from "@/device/rests";
import { MADE_VIDEO } from "@/device/videoType";

/** The families of server data that stay readable without a network. */
export const PERSISTED_QUERY_ROOTS = [
  "requests",
  "acceptance-reviews",
  "users",
  "equipment",
  "service-campaigns",
];
export const MAX_AGE = 7 * 86_400_000;
/** Update packages survive the clearing of the cache folder. */
export const UPDATE_PREFIX = "kalvor-update-";
const WRITE_DELAY_MS = 2000;

type Bytes = Uint8Array<ArrayBuffer>;
type SavedQuery = PersistedClient["clientState"]["queries"][number];
type KeptQuery = Pick<SavedQuery, "queryKey"> & {
  state: Pick<SavedQuery["state"], "data" | "dataUpdatedAt">;
};

/** Engineers and operators take along some of what stands in other families. */
const PERSISTED_QUERIES =
  /^(stock,vehicle|operator,machines|follow-up-visits,mine|fleet,(field-work|group-preparation),[^,]+)$/;

const isKept = (queryKey: QueryKey) =>
  PERSISTED_QUERY_ROOTS.includes(String(queryKey[0])) || PERSISTED_QUERIES.test(queryKey.join());

export function keepQuery({ queryKey, state }: KeptQuery, now = Date.now()): boolean {
  return (
    isKept(queryKey) &&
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
const bytesOf = (text: string): Bytes => encoder.encode(text);

/** The JSON of an object up to a last field, whose value follows. */
const upTo = (field: string, others: object) => `${JSON.stringify(others).slice(0, -1)},"${field}":`;

/** A query as it stands in the file: all about its data, then the data. */
interface Written {
  queryHash: string;
  state: object;
  about: Bytes;
  data: Bytes;
}
const written = new WeakMap<object, Written>();

function writeOut({ state, dehydratedAt: _, ...query }: SavedQuery): Written {
  const { data, ...condition } = state;
  const isRecord = typeof data === "object" && data !== null;
  const last = isRecord ? written.get(data) : undefined;
  if (last?.queryHash === query.queryHash && isSame(last.state, state)) return last;
  const about = bytesOf(upTo("state", query) + upTo("data", condition));
  const now = { queryHash: query.queryHash, state, about, data: last?.data ?? bytesOf(JSON.stringify(data)) };
  if (isRecord) written.set(data, now);
  return now;
}

function isSame<T extends object>(one: T, other: T): boolean {
  for (const field in other) if (one[field] !== other[field]) return false;
  return true;
}

const NEXT = bytesOf("}},");
const END = bytesOf("}}");

/** Counts the clearings. A copy begun before one is not written to its end: nobody waits for it when he signs out. */
let clears = 0;

/**
 * The file's content. Writing out hundreds of saved cards would hold up the screen for most of a second, so each is
 * written out once, with rests in between, and its bytes are kept for the next time.
 */
async function contentOf({ clientState, ...about }: PersistedClient, begun: number): Promise<Bytes[]> {
  const { queries, ...others } = clientState;
  const rest = rests();
  const pieces = [bytesOf(`${upTo("clientState", about)}${upTo("queries", others)}[`)];
  for (const [index, query] of queries.entries()) {
    const pause = rest();
    if (pause) await pause;
    if (begun !== clears) throw new Error("The copy was cleared meanwhile");
    const { about, data } = writeOut(query);
    pieces.push(about, data, index < queries.length - 1 ? NEXT : END);
  }
  return [...pieces, bytesOf("]}}")];
}

const file = () => documentFile("query-cache.json");

const stored = async () => ((await readJson(file())) as PersistedClient | null) ?? undefined;
let ahead: ReturnType<typeof stored> | null = null;

/** Begins to read the copy while the start still looks for the saved sign-in. */
export function readOfflineCopyAhead(): void {
  ahead = stored();
}

let latest: PersistedClient | null = null;
let timer: ReturnType<typeof setTimeout> | null = null;
const inFile = inOrder();

function writeLatest(): void {
  timer = null;
  const copy = latest && cleanForDisk(latest);
  const begun = clears;
  inFile(async () => writeText(file(), copy ? await contentOf(copy, begun) : "null")).catch(() => {});
}

/** Writes at once what waits to be written. */
export function writeOfflineCopy(): void {
  if (!timer) return;
  clearTimeout(timer);
  writeLatest();
}

/** Deletes the copy and the loose files of the cache folder, but for a video that is just being sent. Never fails. */
export async function clearOfflineCache(): Promise<void> {
  if (timer) clearTimeout(timer);
  timer = null;
  latest = null;
  ahead = null;
  restored = new WeakMap();
  clears++;
  await inFile(() => removeFile(file())).catch(() => {});
  await removeDownloads([UPDATE_PREFIX, MADE_VIDEO]).catch(() => {});
}

export const offlineCopy: Persister = {
  persistClient(snapshot) {
    latest = snapshot;
    timer ??= setTimeout(writeLatest, WRITE_DELAY_MS);
  },
  async restoreClient() {
    const begun = clears;
    const reading = ahead ?? stored();
    ahead = null;
    const copy = await reading;
    // It is shown at once and read anew, however short a time the app was closed.
    for (const { state } of copy?.clientState.queries ?? []) state.isInvalidated = true;
    // Cleared meanwhile, it belongs to another account or to a role that the user no longer has.
    return begun === clears ? copy : undefined;
  },
  removeClient: clearOfflineCache,
};

let restored = new WeakMap<QueryClient, Promise<void>>();

/** Puts what the user's copy holds into the cache, once. */
export function restoreOfflineCopy(queryClient: QueryClient, userId: string): Promise<void> {
  const done =
    restored.get(queryClient) ??
    persistQueryClientRestore({ queryClient, persister: offlineCopy, buster: userId, maxAge: MAX_AGE }).catch(
      () => {},
    );
  restored.set(queryClient, done);
  return done;
}

/** Keeps the user's copy up to date, after putting what it holds into the cache. Gives the function that ends it. */
export function keepOfflineCopy(queryClient: QueryClient, userId: string): () => void {
  const attached = { queryClient, persister: offlineCopy, buster: userId };
  let ended = false;
  let isRead = false;
  let waiting = false;
  const save = () => {
    waiting = false;
    if (ended) return;
    const dehydrateOptions = { shouldDehydrateQuery: (query: KeptQuery) => keepQuery(query) };
    void persistQueryClientSave({ ...attached, dehydrateOptions });
  };
  const changed = (event: QueryCacheNotifyEvent) => {
    if (waiting || !["added", "removed", "updated"].includes(event.type)) return;
    // Until the old copy is read, its own data come into the cache as well: they need no writing.
    const isNews = isRead || (event.type === "updated" && event.action.type === "success");
    if (!isNews) return;
    // One look at the cache for all changes of a moment: a refresh of a family changes hundreds of records.
    waiting = true;
    if (isRead) setTimeout(save);
  };
  const unsubscribe = queryClient.getQueryCache().subscribe(changed);
  void restoreOfflineCopy(queryClient, userId).then(() => {
    isRead = true;
    if (waiting) save();
  });
  return () => {
    ended = true;
    unsubscribe();
  };
}
