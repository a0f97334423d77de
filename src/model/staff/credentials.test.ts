/*
 * Pins the date rules of credentials at the edge of the Moscow day, then renewal and the badge
 * texts. The dates are passed in, so the results do not depend on the clock.
 */
import { expect, test } from "vitest";
import { badgeLabel, badgeSource, canRenewCredential, isCredentialExpired, todayIso } from "./credentials";

test("the Moscow day begins at 21:00 UTC", () => {
  expect(todayIso(new Date("2025-12-31T20:59:59.999Z"))).toBe("2025-12-31");
  expect(todayIso(new Date("2025-12-31T21:00:00Z"))).toBe("2026-01-01");
});

test("a credential holds on its last day", () => {
  // In Moscow this is already January 1, so a credential ending that day holds and one ending the
  // day before has expired. Null means no end date.
  const now = new Date("2025-12-31T21:00:00Z");
  expect(["2026-01-01", "2025-12-31", null].map((day) => isCredentialExpired(day, now))).toEqual([
    false,
    true,
    false,
  ]);
});

test("only a confirmed attestation without a renewal can be renewed", () => {
  const attestation = {
    kind: "OEM_CERTIFIED",
    status: "CONFIRMED",
    renewalId: null,
    replacedAt: null,
  } as const;
  expect(canRenewCredential(attestation)).toBe(true);
  // Each change breaks one condition alone, which shows that every one of the four is needed.
  for (const change of [
    { kind: "PERMIT" },
    { status: "PENDING" },
    { renewalId: "1" },
    { replacedAt: "2025-01-01T00:00:00Z" },
  ] as const) {
    expect(canRenewCredential({ ...attestation, ...change })).toBe(false);
  }
});

test("badges", () => {
  expect(badgeLabel({ kind: "DEALER", brand: "Марка" })).toBe("Официальный дилер Марка ✓");
  expect(badgeSource({ by: "MANUFACTURER" })).toBe("подтверждено производителем");
  expect(badgeSource({})).toBe("подтверждено КАЛВОР");
});
