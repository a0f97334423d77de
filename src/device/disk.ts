/*
 * Puts expo-file-system behind the `Disk` interface. Calls on a file or folder build a new object
 * from the address, so no handle is held between them.
 */
import { Directory, File, Paths } from "expo-file-system";
import type { Disk } from "./diskType";

/**
 * Leaves exactly one slash at the end: "a", "a/" and "a//" all become "a/".
 */
const withSlash = (folder: string) => folder.replace(/\/*$/, "/");

export const disk: Disk = {
  documents: () => withSlash(Paths.document.uri),
  cache: () => withSlash(Paths.cache.uri),
  readText: (uri) => new File(uri).text(),
  // One call writes the whole content, so pieces are joined first; writing them singly would
  // replace the one before.
  writeText: (uri, text) => new File(uri).write(typeof text === "string" ? text : joined(text)),
  writeBytes: async (uri, bytes) => new File(uri).write(bytes),
  move: (from, to) => new File(from).move(new File(to), { overwrite: true }),
  copy: (from, to) => new File(from).copy(new File(to), { overwrite: true }),
  // `async` turns an error thrown here into a rejected promise, which is what callers of `Disk`
  // can catch.
  remove: async (uri) => new File(uri).delete(),
  exists: async (uri) => new File(uri).exists,
  size: async (uri) => new File(uri).size,
  makeFolder: async (uri) => new Directory(uri).create({ intermediates: true, idempotent: true }),
  list: async (uri) => {
    const folder = new Directory(uri);
    // A missing folder gives null, an empty one an empty list.
    if (!folder.exists) return null;
    return folder
      .list()
      .map((entry) => ({ name: entry.name, uri: entry.uri, isFolder: entry instanceof Directory }));
  },
  download: async (url, to, headers, signal, onProgress) => {
    await File.downloadFileAsync(url, new File(to), {
      headers,
      signal,
      onProgress: ({ bytesWritten, totalBytes }) => onProgress(bytesWritten, totalBytes),
      idempotent: true,
    });
  },
  append: async (form, field, { uri, name, type }) => {
    // The phone's network client reads the bytes itself when the form is sent.
    const part = { name, type, bytes: () => new File(uri).bytes() };
    // The cast only satisfies the type of `append`; the part is a plain object, not a Blob.
    form.append(field, part as unknown as Blob);
  },
  viewable: async (uri) => uri,
};

function joined(pieces: Uint8Array[]): Uint8Array {
  // Pieces of 3 and 2 bytes make an array of 5, the first set at 0 and the second at 3. No pieces
  // give an empty array.
  const all = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0));
  let end = 0;
  for (const piece of pieces) {
    all.set(piece, end);
    end += piece.length;
  }
  return all;
}
