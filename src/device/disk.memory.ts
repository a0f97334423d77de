/*
 * Plays the file system with one map, in which a file's address alone says where it lies. So
 * `makeFolder` has nothing to do, and `list` works its entries out of the addresses. Whatever
 * needs a file's content fails through `read` when the file is missing, while `remove` passes
 * quietly.
 */
import type { Disk } from "./diskType";
import { downloadBlob } from "./downloadBlob";
import { folderEntries } from "./folderEntries";

/** The files of a test: address → content. */
export const files = new Map<string, Blob>();

function read(uri: string): Blob {
  const blob = files.get(uri);
  if (!blob) throw new Error(`Нет файла ${uri}`);
  return blob;
}

export const disk: Disk = {
  documents: () => "file:///documents/",
  cache: () => "file:///cache/",
  readText: async (uri) => read(uri).text(),
  // `flat` leaves a lone string as the only part and unwraps an array of pieces, so one line
  // serves both forms.
  writeText: async (uri, text) => void files.set(uri, new Blob([text].flat())),
  writeBytes: async (uri, bytes) => void files.set(uri, new Blob([bytes])),
  move: async (from, to) => {
    files.set(to, read(from));
    files.delete(from);
  },
  copy: async (from, to) => void files.set(to, read(from)),
  remove: async (uri) => void files.delete(uri),
  exists: async (uri) => files.has(uri),
  size: async (uri) => read(uri).size,
  makeFolder: async () => {},
  list: async (uri) => folderEntries(files.keys(), uri),
  download: async (url, to, headers, signal, onProgress) => {
    files.set(to, await downloadBlob(url, headers, signal, onProgress));
  },
  append: async (form, field, { uri, name, type }) => {
    form.append(field, new File([read(uri)], name, { type }));
  },
  viewable: async (uri) => uri,
};
