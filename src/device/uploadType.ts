import type { FilePart } from "./diskType";

export interface Upload {
  url: string;
  headers: Record<string, string>;
  /** Texts that go before the files. */
  fields?: Record<string, string>;
  /** Field names and their files, in the order in which they are sent. */
  files: Record<string, FilePart | readonly FilePart[]>;
  /** Told the part that has gone, from 0 to 1, whenever it is known. */
  onProgress?(part: number): void;
}

/** The server's answer, whatever its status. */
export interface UploadAnswer {
  status: number;
  text: string;
}
