import { createHash } from "node:crypto";

/** Requests are opened by address when the app's speed is measured, so theirs never change. */
const REQUEST = "d0000000";

/** An id that stays the same from start to start, so that links and tests can name a sample record. */
export function sampleId(kind: string, number: number): string {
  const prefix = kind === "request" ? REQUEST : createHash("sha256").update(kind).digest("hex").slice(0, 8);
  return `${prefix}-0000-4000-8000-${String(number).padStart(12, "0")}`;
}
