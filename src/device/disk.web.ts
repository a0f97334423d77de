/*
 * Gives the browser a file system that outlasts the page. Stored files are reached through
 * `inTable`, which runs one request in its own transaction on a database opened once. `write` and
 * `remove` also drop the object URL kept for an address, so that a later `viewable` makes one from
 * the new content. Text in pieces passes through `blobOf`, which reuses Blobs of the previous
 * call.
 */
import type { Disk } from "./diskType";
import { downloadBlob } from "./downloadBlob";
import { folderEntries } from "./folderEntries";
import { rests } from "./rests";

// The browser keeps the app's files in one IndexedDB table: address → Blob. Folders are only prefixes.
const TABLE = "files";

let opened: Promise<IDBDatabase> | undefined;
function database(): Promise<IDBDatabase> {
  // The promise is kept, not the database, so calls that arrive during the opening share one
  // request.
  opened ??= new Promise((resolve, reject) => {
    const request = indexedDB.open("kalvor", 1);
    // The table has no key of its own in the values, so each `put` must name the address.
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
  return opened;
}

async function inTable<T>(
  mode: IDBTransactionMode,
  work: (table: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  // The transaction is made after the wait for the database, and `work` must place its request at
  // once: a transaction left without requests finishes by itself.
  const transaction = (await database()).transaction(TABLE, mode);
  const request = work(transaction.objectStore(TABLE));
  return new Promise((resolve, reject) => {
    // A request can succeed and its transaction still abort, for instance for lack of space, so
    // success is told only on completion.
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

const shown = new Map<string, string>();

function forgetShown(uri: string): void {
  const address = shown.get(uri);
  if (address) URL.revokeObjectURL(address);
  shown.delete(uri);
}

async function read(uri: string): Promise<Blob> {
  // Other addresses, such as blob: ones, aren't in the table and are fetched.
  if (!uri.startsWith("file:")) return (await fetch(uri)).blob();
  const blob = await inTable<Blob | undefined>("readonly", (table) => table.get(uri));
  if (!blob) throw new Error(`Нет файла ${uri}`);
  return blob;
}

async function write(uri: string, blob: Blob): Promise<void> {
  await inTable("readwrite", (table) => table.put(blob, uri));
  // Comes after the write, so a failed write leaves the shown address usable.
  forgetShown(uri);
}

async function remove(uri: string): Promise<void> {
  await inTable("readwrite", (table) => table.delete(uri));
  forgetShown(uri);
}

const keys = () => inTable<IDBValidKey[]>("readonly", (table) => table.getAllKeys()) as Promise<string[]>;

const RUN_LENGTH = 60;
let runs: { pieces: Uint8Array[]; blob: Blob }[] = [];

/** The browser takes its time for each megabyte, so a run of pieces that is the same as last time is not made again. */
async function blobOf(pieces: Uint8Array<ArrayBuffer>[]): Promise<Blob> {
  const rest = rests();
  const made: typeof runs = [];
  for (let start = 0; start < pieces.length; start += RUN_LENGTH) {
    const pause = rest();
    if (pause) await pause;
    const run = pieces.slice(start, start + RUN_LENGTH);
    const last = runs[made.length];
    // 150 pieces make runs of 60, 60 and 30; if only the piece at index 130 is new, the first two
    // Blobs are reused. Pieces are compared by identity, so a caller must replace a changed piece,
    // not alter its bytes in place.
    const isSame = last?.pieces.length === run.length && run.every((piece, i) => piece === last.pieces[i]);
    made.push(isSame ? last : { pieces: run, blob: new Blob(run) });
  }
  runs = made;
  const [first] = made;
  // A single run is already the whole file; no pieces at all give an empty Blob.
  return first && made.length === 1 ? first.blob : new Blob(made.map(({ blob }) => blob));
}

export const disk: Disk = {
  documents: () => "file:///documents/",
  cache: () => "file:///cache/",
  readText: async (uri) => (await read(uri)).text(),
  writeText: async (uri, text) =>
    write(uri, typeof text === "string" ? new Blob([text]) : await blobOf(text)),
  writeBytes: (uri, bytes) => write(uri, new Blob([bytes])),
  move: async (from, to) => {
    // Written before the old one is removed, so a failure in between leaves two copies rather than
    // none.
    await write(to, await read(from));
    await remove(from);
  },
  copy: async (from, to) => write(to, await read(from)),
  remove,
  // Counts the key, which spares loading the Blob.
  exists: async (uri) => (await inTable("readonly", (table) => table.count(uri))) > 0,
  size: async (uri) => (await read(uri)).size,
  makeFolder: async () => {},
  list: async (uri) => folderEntries(await keys(), uri),
  download: async (url, to, headers, signal, onProgress) => {
    await write(to, await downloadBlob(url, headers, signal, onProgress));
  },
  append: async (form, field, { uri, name, type }) => {
    form.append(field, new File([await read(uri)], name, { type }));
  },
  viewable: async (uri) => {
    if (!uri.startsWith("file:")) return uri;
    // The same URL is given until the file is written or removed; after that the old one no longer
    // loads.
    const address = shown.get(uri) ?? URL.createObjectURL(await read(uri));
    shown.set(uri, address);
    return address;
  },
};
