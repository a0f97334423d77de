import type { FolderEntry } from "./diskType";

/** What stands directly in a folder, where files are only known by their whole addresses. */
export function folderEntries(addresses: Iterable<string>, folder: string): FolderEntry[] {
  const names = new Set<string>();
  for (const address of addresses) {
    if (address.startsWith(folder)) names.add(address.slice(folder.length).replace(/\/.*/, "/"));
  }
  return [...names].map((name) => ({
    name: name.replace("/", ""),
    uri: folder + name,
    isFolder: name.endsWith("/"),
  }));
}
