export interface FileToShare {
  uri: string;
  mime?: string | undefined;
  /** Stands above the share sheet. */
  title: string;
  /** The type's system identifier: "com.adobe.pdf". */
  kind?: string;
}
