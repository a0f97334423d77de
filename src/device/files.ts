import { disk } from "./disk";
import type { FilePart } from "./diskType";
import { inOrder } from "./inOrder";

export const TEMP_SUFFIX = ".tmp";
/** A download is given up when nothing more of it comes for so long. */
const DOWNLOAD_SILENCE_MS = 60_000;

export const documentFile = (name: string) => disk.documents() + name;
export const documentDir = (name = "") => disk.documents() + (name && `${name}/`);
export const cacheFile = (name: string) => disk.cache() + name;

/** The names of what stands in the cache. */
export const cacheEntries = async () => ((await disk.list(disk.cache())) ?? []).map(({ name }) => name);

export const copyFile = disk.copy;
export const downloadFile = disk.download;
export const writeBytes = disk.writeBytes;
export const moveFile = disk.move;
export const makeFolder = disk.makeFolder;
export const viewableFile = disk.viewable;
export const fileExists = (uri: string) => disk.exists(uri).catch(() => false);
/** 0 when the file cannot be read. */
export const fileSize = (uri: string) => disk.size(uri).catch(() => 0);
/** Adds a local file to a multipart form; its bytes are read when the form is sent. */
export const appendFile = (form: FormData, field: string, file: FilePart) => disk.append(form, field, file);

const pathOf = (uri: string) => uri.replace(/^file:\/*/, "/");

/** The JSON value in a file, or null when there is none to be read. */
export async function readJson(uri: string): Promise<unknown> {
  // An app that ended while it replaced the file left none, or a part of one, and the whole of it in the temporary
  // file, which the sweep at the start may be moving into place at this moment.
  for (const place of [uri, uri + TEMP_SUFFIX, uri]) {
    const value = await jsonIn(place);
    if (value !== undefined) return value;
  }
  return null;
}

/** Nothing when there is no such file or it holds no JSON. */
async function jsonIn(uri: string): Promise<unknown> {
  try {
    return JSON.parse(await disk.readText(uri));
  } catch {
    return undefined;
  }
}

const inWrites = inOrder();

/** Replaces a file whole, after every write requested earlier for it. */
export function writeText(uri: string, text: string | Uint8Array<ArrayBuffer>[]): Promise<void> {
  return inWrites(() => replaceText(uri, text), pathOf(uri));
}

async function replaceText(uri: string, text: string | Uint8Array<ArrayBuffer>[]): Promise<void> {
  const temp = uri + TEMP_SUFFIX;
  await disk.writeText(temp, text);
  try {
    await disk.move(temp, uri);
  } catch {
    await disk.writeText(uri, text);
    await removeFile(temp).catch(() => {});
  }
}

export async function removeFile(uri: string): Promise<void> {
  if (await disk.exists(uri)) await disk.remove(uri);
  // What a cut-off write left beside it would come back as the file at the next start.
  const temp = uri + TEMP_SUFFIX;
  if (!inWrites.isBusy(pathOf(uri)) && (await disk.exists(temp))) await disk.remove(temp);
}

export function isInside(uri: string, folderUri: string): boolean {
  const folder = pathOf(folderUri);
  return pathOf(uri).startsWith(folder.endsWith("/") ? folder : `${folder}/`);
}

async function removeCounted(uris: string[]): Promise<number> {
  await Promise.all(uris.map((uri) => disk.remove(uri).catch(() => {})));
  return uris.length;
}

/**
 * Clears away what writes left behind that the end of the app cut off, here and one folder down. A temporary file
 * whose own file is gone or cut off holds the only copy and takes its place. Gives the number of deleted files.
 */
export async function removeStaleTemps(folder = disk.documents()): Promise<number> {
  const entries = (await disk.list(folder)) ?? [];
  const below = await Promise.all(entries.filter((e) => e.isFolder).map((e) => disk.list(e.uri)));
  const stale = [...entries, ...below.flatMap((list) => list ?? [])]
    .filter((entry) => !entry.isFolder && entry.name.endsWith(TEMP_SUFFIX))
    .filter((entry) => !inWrites.isBusy(pathOf(targetOf(entry.uri))));
  const kept = await Promise.all(stale.map((entry) => isWhole(targetOf(entry.uri), entry.uri)));
  const orphans = stale.filter((_, index) => !kept[index]);
  await Promise.all(orphans.map(({ uri }) => disk.move(uri, targetOf(uri)).catch(() => {})));
  return removeCounted(stale.filter((_, index) => kept[index]).map((entry) => entry.uri));
}

async function isWhole(uri: string, tempUri: string): Promise<boolean> {
  if (!(await disk.exists(uri))) return false;
  const isCutOff = uri.endsWith(".json") && (await jsonIn(uri)) === undefined;
  return !isCutOff || (await jsonIn(tempUri)) === undefined;
}

const targetOf = (tempUri: string) => tempUri.slice(0, -TEMP_SUFFIX.length);

function decoded(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

/**
 * Empties a folder of its loose files, except those whose name begins with one of the prefixes. Downloads that are
 * still on their way there are dropped.
 */
export async function removeDownloads(keepPrefixes: string[], folder = disk.cache()): Promise<number> {
  const isKept = (name: string) => keepPrefixes.some((prefix) => decoded(name).startsWith(prefix));
  for (const { name, drop } of downloading.values()) if (folder === disk.cache() && !isKept(name)) drop();
  const entries = (await disk.list(folder)) ?? [];
  const gone = entries.filter((entry) => !entry.isFolder && !isKept(entry.name));
  return removeCounted(gone.map((entry) => entry.uri));
}

/** Removes the files of the cache folder whose name begins so. */
export async function removeCached(prefix: string): Promise<number> {
  const entries = (await disk.list(disk.cache())) ?? [];
  return removeCounted(entries.filter(({ name }) => decoded(name).startsWith(prefix)).map(({ uri }) => uri));
}

/** The status that a failed download reports, when the server refused it. */
export function downloadStatus(failure: unknown): number | undefined {
  const text = failure instanceof Error ? failure.message : String(failure);
  const status = /\bstatus:?\s*(\d{3})\b/i.exec(text)?.[1];
  return status ? Number(status) : undefined;
}

type Download = { uri: string; status?: undefined } | { uri?: undefined; status: number };
const downloading = new Map<string, { name: string; done: Promise<Download>; drop(): void }>();
let downloads = 0;

/**
 * Downloads into the cache folder. The file appears under its name only when it is complete, and everybody
 * who asks for a file that is on its way waits for the same download. Two documents may share their name.
 */
export function downloadToCache(
  url: string,
  name: string,
  headers: Record<string, string>,
): Promise<Download> {
  const file = `${name} ${url}`;
  const running = downloading.get(file);
  if (running) return running.done;
  const stop = new AbortController();
  const done = loadIntoPlace(url, cacheFile(name), headers, stop);
  const forget = () => {
    if (downloading.get(file)?.done === done) downloading.delete(file);
  };
  const drop = () => {
    stop.abort();
    forget();
  };
  downloading.set(file, { name, done, drop });
  done.then(forget, forget);
  return done;
}

async function loadIntoPlace(
  url: string,
  uri: string,
  headers: Record<string, string>,
  stop: AbortController,
): Promise<Download> {
  // A name of its own: a dropped download may end after the next one for the same file has begun.
  downloads += 1;
  const temp = `${uri}.${downloads}${TEMP_SUFFIX}`;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const listen = () => {
    clearTimeout(timer);
    timer = setTimeout(() => stop.abort(), DOWNLOAD_SILENCE_MS);
  };
  listen();
  try {
    await disk.download(url, temp, headers, stop.signal, listen);
    stop.signal.throwIfAborted();
    await disk.move(temp, uri);
    return { uri };
  } catch (failure) {
    await removeFile(temp).catch(() => {});
    const status = downloadStatus(failure);
    if (status) return { status };
    throw failure;
  } finally {
    clearTimeout(timer);
  }
}
