/*
 * Finds troubles that come back on the same machine. Entries are split by machine, linked into
 * groups by a shared unit or shared words, and groups that are too small are dropped. Likeness
 * passes along a chain, so two entries of one group may have nothing in common themselves.
 */
import type { Instant } from "@/model/time/timeZones";
import { keywords, normalName } from "./keywords";

export interface FailureEntry {
  id: string;
  equipmentId: string;
  /** The machine's name. */
  machine: string;
  title: string;
  description: string;
  failedUnit: string | null;
  at: Instant;
}

/** One trouble that a machine has again and again. */
export interface RepeatedFailure {
  equipmentId: string;
  machine: string;
  /** Of the newest failure. */
  title: string;
  /** The newest first. */
  requestIds: string[];
  count: number;
}

const SHARED_WORDS = 2;

/**
 * Compares by code units, not by language, so ids sort the same under any locale.
 */
const byCode = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);
const newestFirst = (a: FailureEntry, b: FailureEntry): number =>
  new Date(b.at).getTime() - new Date(a.at).getTime() || byCode(a.id, b.id);

function areAlike(a: FailureEntry, b: FailureEntry): boolean {
  const unit = normalName(a.failedUnit);
  // Entries without a unit must not match on that, hence the check for an empty name.
  if (unit && unit === normalName(b.failedUnit)) return true;
  const [words, others] = [a, b].map(({ title, description }) => keywords(`${title} ${description}`));
  // Stems are compared, with synonyms already merged: "течь гидравлики" and "гидравлика, течь"
  // share two.
  return [...words!.keys()].filter((key) => others!.has(key)).length >= SHARED_WORDS;
}

/** Groups in which each entry is like at least one other. */
function alikeGroups(entries: readonly FailureEntry[]): FailureEntry[][] {
  let groups: FailureEntry[][] = [];
  for (const entry of entries) {
    // One entry can be like members of several groups; these are then merged with it into one. An
    // entry like no other starts its own group.
    const joined = groups.filter((group) => group.some((other) => areAlike(other, entry)));
    groups = [...groups.filter((group) => !joined.includes(group)), [...joined.flat(), entry]];
  }
  return groups;
}

export function repeatedFailures(entries: readonly FailureEntry[], minCount = 3): RepeatedFailure[] {
  const machines = [...new Set(entries.map(({ equipmentId }) => equipmentId))];
  // The size is checked twice: first to spare small machines the pairwise comparison, then because
  // a machine's failures may split into smaller groups.
  return machines
    .map((machine) => entries.filter(({ equipmentId }) => equipmentId === machine))
    .filter((failures) => failures.length >= minCount)
    .flatMap(alikeGroups)
    .filter((group) => group.length >= minCount)
    .map((group) => {
      const failures = group.toSorted(newestFirst);
      // A group holds at least the entry that started it, so the first element exists.
      const { equipmentId, machine, title } = failures[0]!;
      return {
        equipmentId,
        machine,
        title,
        requestIds: failures.map(({ id }) => id),
        count: failures.length,
      };
    })
    .toSorted(
      (a, b) =>
        b.count - a.count ||
        a.machine.localeCompare(b.machine, "ru") ||
        a.title.localeCompare(b.title, "ru") ||
        byCode(a.equipmentId, b.equipmentId) ||
        byCode(a.requestIds[0]!, b.requestIds[0]!),
    );
}
