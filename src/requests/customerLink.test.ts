/*
 * Checks that the link ends 90 days after the later instant, whichever argument holds it, and has
 * no end without a closing time.
 */
import { expect, test } from "vitest";
import { statusLinkExpiresAt } from "./customerLink";

test.each([
  [null, "2026-01-01T00:00:00Z", null],
  ["2026-01-01T00:00:00Z", null, "2026-04-01T00:00:00.000Z"],
  ["2026-01-01T00:00:00Z", "2026-01-02T00:00:00Z", "2026-04-02T00:00:00.000Z"],
  ["2026-01-02T00:00:00Z", "2026-01-01T00:00:00Z", "2026-04-02T00:00:00.000Z"],
])("closed at %s with %s later, the link ends at %s", (closedAt, laterAt, end) => {
  expect(statusLinkExpiresAt(closedAt, laterAt)).toBe(end);
});
