const PREFIXES = {
  company: "c0",
  user: "a0",
  client: "cc",
  site: "5e",
  machine: "e0",
  request: "d0",
  workType: "f0",
} as const;

/** An id that stays the same from start to start, so that links and tests can name a sample record. */
export function sampleId(kind: keyof typeof PREFIXES, number: number): string {
  return `${PREFIXES[kind]}000000-0000-4000-8000-${String(number).padStart(12, "0")}`;
}
