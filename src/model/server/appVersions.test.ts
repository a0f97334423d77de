/*
 * Pins how version texts are ordered and how a call's client is told from its X-Client header and
 * user agent. The parsed client then feeds the outdated check.
 */
import { expect, test } from "vitest";
import {
  compareVersions,
  isIphoneWeb,
  isOutdatedApp,
  isOutdatedVersion,
  LEGACY_APP_VERSION,
  parseAppClient,
} from "./appVersions";

// Parts compare as numbers, so 20 is below 102. A missing or non-numeric part counts as 0, hence
// "1.x" equals "1.0".
test.each([
  ["1.2", "1.2.0", 0],
  ["0.1.20", "0.1.102", -1],
  ["1.0", "0.9.9", 1],
  ["1.x", "1.0", 0],
])("version %s against %s: %d", (a, b, order) => expect(compareVersions(a, b)).toBe(order));

// Any non-blank header outweighs the user agent: "android/1" lacks a second part and becomes
// "other", not "android-legacy", despite okhttp.
test.each([
  [undefined, "okhttp/4.9", { kind: "android-legacy" }, true],
  [undefined, "Mozilla/5.0", { kind: "other" }, false],
  [" android/1.2 ", "okhttp/4.9", { kind: "android", version: "1.2" }, false],
  ["android/0.9", "okhttp/4.9", { kind: "android", version: "0.9" }, true],
  ["android/1", "okhttp/4.9", { kind: "other" }, false],
  ["web", "Mozilla/5.0", { kind: "web" }, false],
])("a call with X-Client %s from %s", (xClient, userAgent, client, isOutdated) => {
  expect(parseAppClient(xClient, userAgent)).toEqual(client);
  expect(isOutdatedApp(parseAppClient(xClient, userAgent), "1.0")).toBe(isOutdated);
});

test("a user who never told his version is not behind, one from before the header is", () => {
  expect(
    [null, LEGACY_APP_VERSION, "1.1", "1.2"].map((version) => isOutdatedVersion(version, "1.2")),
  ).toEqual([false, true, true, false]);
  expect(isIphoneWeb("web", "Mozilla/5.0 (iPhone)")).toBe(true);
  expect(isIphoneWeb("android/1.2", "Mozilla/5.0 (iPhone)")).toBe(false);
});
