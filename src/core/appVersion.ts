import { at } from "./at";
import { read } from "./read";

/** A published version of the app. */
export interface AppRelease {
  version: string;
  /** The package file. */
  url: string;
  notes: string | null;
  publishedAt: string | null;
  sizeBytes: number | null;
  /** Fingerprint of the certificate that the package is signed with. */
  certSha256: string | null;
}

export interface AppVersionInfo {
  /** The lowest version that may still be used. */
  minVersion: string;
  latest: AppRelease | null;
}

export const appVersionInfo = () =>
  read<AppVersionInfo>(["app", "version"], at("app", "version"), { staleTime: 3_600_000 });
