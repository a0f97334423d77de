export interface FolderEntry {
  name: string;
  uri: string;
  isFolder: boolean;
}

export interface FilePart {
  uri: string;
  /** The file name that the server is told. */
  name: string;
  type: string;
}

/** What the app needs of a file system. Addresses are file addresses; folders end in "/". */
export interface Disk {
  documents(): string;
  cache(): string;
  readText(uri: string): Promise<string>;
  /** Takes the text, or its bytes in UTF-8, in pieces. */
  writeText(uri: string, text: string | Uint8Array<ArrayBuffer>[]): Promise<void>;
  writeBytes(uri: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  /** Replaces a file that stands in the way. */
  move(from: string, to: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  remove(uri: string): Promise<void>;
  exists(uri: string): Promise<boolean>;
  size(uri: string): Promise<number>;
  makeFolder(uri: string): Promise<void>;
  /** Nothing when there is no such folder. */
  list(uri: string): Promise<FolderEntry[] | null>;
  /**
   * Tells each time that more of the file has come, in bytes; the total is below 1 when nobody knows it. Fails with a message that holds "status: 404" when the server
   * refused the file.
   */
  download(
    url: string,
    to: string,
    headers: Record<string, string>,
    signal: AbortSignal,
    onProgress: (written: number, total: number) => void,
  ): Promise<void>;
  append(form: FormData, field: string, file: FilePart): Promise<void>;
  /** The address under which an image control can show the file. */
  viewable(uri: string): Promise<string>;
}
