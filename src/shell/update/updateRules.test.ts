/*
 * Pins down the pure rules behind an update: whether a version is blocked or merely offered a
 * newer one, which texts go with it, when a reinstall is needed, what survives storage and how
 * progress is counted. One sample release serves most of the tests, and single fields are replaced
 * where a case needs it.
 */
import { expect, test } from "vitest";
import type { AppRelease } from "@/core/appVersion";
import {
  downloadShare,
  needsReinstall,
  offerOf,
  ownCertFrom,
  progressText,
  updateState,
  upgradeReason,
  versionInfoFromStore,
  versionInfoToStore,
} from "./updateRules";

/**
 * The fingerprint is in capitals while `ownCertFrom` returns small letters, so the certificate
 * test also covers the comparison without case. The size is exactly 50 × 1,048,576 bytes.
 */
const release: AppRelease = {
  version: "1.2.0",
  url: "https://kalvor.example.com/kalvor.apk",
  notes: "Быстрее открываются заявки",
  publishedAt: null,
  sizeBytes: 52_428_800,
  certSha256: "AB".repeat(32),
};

// The latest version is 1.2.0 throughout. 1.1 is offered it, and 1.2 counts as equal to it. A
// version below the lowest is forced, and then `available` stays null although a newer release
// exists.
test.each([
  ["1.1", "1.0", false, true],
  ["1.2", "1.0", false, false],
  ["0.1.19", "0.1.20", true, false],
  ["0.0.0", "0.1", true, false],
])("version %s with %s as the lowest", (own, minVersion, forced, isOffered) => {
  const state = updateState(own, { minVersion, latest: release });
  expect([state.forced, state.available !== null]).toEqual([forced, isOffered]);
});

// The two versions lie on either side of the one that requires photos. The parts must be compared
// as numbers, since as text "0.1.102" would come before "0.1.20".
test("the reason for an update follows from the version that it needs", () => {
  expect(upgradeReason("0.1.20")).toBe("неверно считается НДС в акте");
  expect(upgradeReason("0.1.102")).toMatch(/^нельзя снять машину/);
});

// A text that isn't 64 hex digits gives no fingerprint, and an unknown fingerprint doesn't ask for
// a reinstall.
test.each([
  ["ab".repeat(32), false],
  ["cd".repeat(32), true],
  ["ab", false],
  [undefined, false],
])("a build signed with %s is replaced by a reinstall: %s", (cert, reinstall) => {
  expect(needsReinstall(ownCertFrom(cert), release.certSha256)).toBe(reinstall);
});

test("the offer tells what is new and how the version gets here", () => {
  expect(offerOf(release, "install").text).toBe("Что нового: Быстрее открываются заявки");
  expect(offerOf({ ...release, notes: null }, "install").text).toMatch(/^Обновление ставится поверх/);
  expect(offerOf(release, "store").text).toMatch(/^Что нового: .*\n\nОбновление — в RuStore/);
  expect(offerOf({ ...release, notes: null }, "reinstall").text).toMatch(/^Эта версия ставится заново/);
});

test("a stored answer comes back without its notes", () => {
  const info = { minVersion: "1.0", latest: release };
  expect(versionInfoFromStore(versionInfoToStore(info))).toEqual({
    ...info,
    latest: { ...release, notes: null },
  });
});

// A broken lowest version discards the whole answer, but an incomplete release is dropped alone,
// so the block on old versions still holds.
test.each([
  [null, null],
  ["{", null],
  ['{"minVersion":"1.2.3.4.5"}', null],
  ['{"minVersion":"1.x"}', null],
  ['{"minVersion":null}', null],
  ['{"minVersion":"1.0","latest":{"version":"1.2"}}', { minVersion: "1.0", latest: null }],
])("the stored text %s is read as %o", (text, info) => {
  expect(versionInfoFromStore(text)).toEqual(info);
});

// The transfer's own total wins when it is above zero, else the expected size is used: 50 / 200 =
// 0.25. 300 of 200 is capped at 1, and with neither known the share stays 0.
test.each([
  [50, 100, null, 0.5],
  [50, -1, 200, 0.25],
  [300, 0, 200, 1],
  [50, 0, null, 0],
])("%i of %i bytes, %o expected", (written, total, size, share) => {
  expect(downloadShare(written, total, size)).toBe(share);
});

test("the progress names the size only when it is known", () => {
  expect(progressText(release.sizeBytes, 0.256)).toBe("Скачивается · 50 МБ. 26 %");
  expect(progressText(null, 0)).toBe("Скачивается. 0 %");
});
