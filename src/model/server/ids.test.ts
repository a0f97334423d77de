/*
 * Checks that identifiers keep their form and stay distinct with or without `crypto`, and which
 * idempotency keys the pattern refuses.
 */
import { afterEach, expect, test, vi } from "vitest";
import { IDEMPOTENCY_KEY_PATTERN, newIdempotencyKey, newUuid } from "./ids";

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/;

// Keeps a stubbed `crypto` or a fixed `Math.random` from leaking into the next test.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test.each([
  ["with", () => {}],
  ["without", () => vi.stubGlobal("crypto", undefined)],
])("identifiers %s a cryptographic source", (_, prepare) => {
  prepare();
  const ids = Array.from({ length: 100 }, newUuid);
  const keys = Array.from({ length: 100 }, newIdempotencyKey);
  expect(ids.every((id) => UUID.test(id))).toBe(true);
  expect(keys.every((key) => IDEMPOTENCY_KEY_PATTERN.test(key))).toBe(true);
  expect(new Set([...ids, ...keys]).size).toBe(200);
});

// In base 36, 0.5 is "0.i"; cutting off "0." leaves one character, which zeros pad to ten.
test("a short random fraction is filled up", () => {
  vi.stubGlobal("crypto", undefined);
  vi.spyOn(Math, "random").mockReturnValue(0.5);
  expect(newIdempotencyKey()).toMatch(/^[0-9a-z]+-i000000000-i000000000$/);
});

// The first key has 7 characters, one too few; the second has one too many.
test.each(["abc-123", "a".repeat(101), "abcd 1234", "abcd.1234", "ключ-1234"])("refuses %s", (key) => {
  expect(IDEMPOTENCY_KEY_PATTERN.test(key)).toBe(false);
});
