import { at } from "./at";
import { OfflineError } from "./errors";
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
  read<AppVersionInfo>(["app", "version"], at("app", "version"), {
    staleTime: 3_600_000,
    parse: answered,
    // To a version that is too old the platform says nothing else.
    judge: answered,
  });

function answered(answer: unknown): AppVersionInfo {
  const info = versionInfoOf(answer);
  if (!info) throw new OfflineError();
  return info;
}

const isVersion = (value: unknown): value is string =>
  typeof value === "string" && /^\d+(\.\d+){1,3}$/.test(value);
const textOr = (value: unknown) => (typeof value === "string" ? value : null);

/** What of an answer can be trusted: one that is misread would shut every phone out of its app. */
export function versionInfoOf(answer: unknown): AppVersionInfo | null {
  const { minVersion, latest } = (answer ?? {}) as Record<string, unknown>;
  if (!isVersion(minVersion)) return null;
  const { version, url, notes, publishedAt, sizeBytes, certSha256 } = (latest ?? {}) as Record<
    string,
    unknown
  >;
  if (!isVersion(version) || typeof url !== "string") return { minVersion, latest: null };
  return {
    minVersion,
    latest: {
      version,
      url,
      notes: textOr(notes),
      publishedAt: textOr(publishedAt),
      sizeBytes: typeof sizeBytes === "number" ? sizeBytes : null,
      certSha256: textOr(certSha256),
    },
  };
}
