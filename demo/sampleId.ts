import { createHash } from "node:crypto";

/** An id that stays the same from start to start, so that links and tests can name a sample record. */
export function sampleId(kind: string, number: number): string {
  const prefix = createHash("sha256").update(kind).digest("hex").slice(0, 8);
  return `${prefix}-0000-4000-8000-${String(number).padStart(12, "0")}`;
}
