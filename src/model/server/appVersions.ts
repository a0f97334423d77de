/** The platform's default minimum version. */
export const DEFAULT_MIN_APP_VERSION = "0.1.20";
/** What stands in a user's record for an app that did not yet tell its version. */
export const LEGACY_APP_VERSION = "до 0.1.20";

/** What a call to the platform came from. */
export type AppClient = { kind: "web" | "other" | "android-legacy" } | { kind: "android"; version: string };

const partsOf = (version: string) => version.split(".").map((part) => Number(part) || 0);

/** Negative, 0 or positive, as for sorting: "1.2" equals "1.2.0" and is below "1.10". */
export function compareVersions(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [partsOf(a), partsOf(b)];
  for (let place = 0; place < Math.max(left.length, right.length); place += 1) {
    const difference = (left[place] ?? 0) - (right[place] ?? 0);
    if (difference !== 0) return difference < 0 ? -1 : 1;
  }
  return 0;
}

export function parseAppClient(xClient: string | null | undefined, userAgent = ""): AppClient {
  const named = xClient?.trim() ?? "";
  const version = /^android\/(\d+(?:\.\d+){1,3})$/.exec(named)?.[1];
  if (version) return { kind: "android", version };
  if (named === "web") return { kind: "web" };
  return { kind: named || !/^okhttp\//i.test(userAgent) ? "other" : "android-legacy" };
}

export const isIphoneWeb = (xClient: string | null | undefined, userAgent = ""): boolean =>
  parseAppClient(xClient, userAgent).kind === "web" && /iPhone|iPod/.test(userAgent);

export function isOutdatedApp(client: AppClient, minVersion: string): boolean {
  if (client.kind === "android") return compareVersions(client.version, minVersion) < 0;
  return client.kind === "android-legacy";
}

/** Whether the version in a user's record is behind the latest one. */
export function isOutdatedVersion(appVersion: string | null | undefined, latest: string): boolean {
  if (!appVersion) return false;
  return appVersion === LEGACY_APP_VERSION || compareVersions(appVersion, latest) < 0;
}
