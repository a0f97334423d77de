/*
 * Turns pairs of repeated repairs and counts of closed ones into totals, shares and sorted lists
 * by engineer and by unit. Callers with single repairs enter through one function, which turns
 * each into a group of one and hands over to the other; callers with counts ready enter there
 * directly. A repeat is charged to the engineer and unit of the earlier repair, not of the later
 * one. Dates leave as ISO strings, and nothing passed in is changed.
 */
import type { Instant } from "@/model/time/timeZones";
import { failedUnitKey } from "./similarRepairs";

// How often repairs are repeated, by engineer and by unit. The server applies these rules.

export const REPEAT_PAIRS_LIMIT = 20;

interface Previous {
  /**
   * Matched with the ids of the single repairs to tell which of them were repeated.
   */
  id: string;
  closedAt: Instant;
}

/**
 * The type parameter lets callers hang more fields on the earlier repair, such as its number; they
 * reach the result untouched.
 */
export interface RepeatPairRow<Earlier extends Previous = Previous> {
  /** The repeat. */
  requestId: string;
  number: string;
  createdAt: Instant;
  machine: string;
  unit: string;
  days: number;
  previous: Earlier;
}

interface Counted {
  closed: number;
  /** Those of them that a repeat followed. */
  repeated: number;
  /** In percent. */
  share: number | null;
}

export interface RepeatSummary<Earlier extends Previous = Previous> extends Counted {
  /** Closed repairs that name a failed unit. */
  withUnit: number;
  engineers: (Counted & { id: string; fullName: string })[];
  units: (Counted & { unit: string })[];
  /** The newest ones. */
  pairs: (Omit<RepeatPairRow, "createdAt" | "previous"> & {
    createdAt: string;
    previous: Omit<Earlier, "closedAt"> & { closedAt: string };
  })[];
  /**
   * Counted before the list is cut to the limit.
   */
  pairsTotal: number;
}

interface Input<Earlier extends Previous> {
  pairs: readonly RepeatPairRow<Earlier>[];
  /** Those of a period; some have no engineer. */
  closedByEngineer: readonly { engineer: { id: string; fullName: string } | null; closed: number }[];
}

/**
 * Several groups may have the same engineer and unit; they are added up.
 */
interface UnitGroup {
  engineerId: string | null;
  unit: string;
  closed: number;
  repeated: number;
}

/** A part of the whole in percent, with one decimal. */
export const pct = (part: number, whole: number): number => Math.round((part / whole) * 1000) / 10;

/**
 * With nothing closed the share is null, since 0 / 0 would give NaN. Otherwise 1 of 12 becomes
 * 83.3, is rounded to 83 and gives 8.3.
 */
const counted = (closed: number, repeated: number): Counted => ({
  closed,
  repeated,
  share: closed > 0 ? pct(repeated, closed) : null,
});

const sum = <T>(items: readonly T[], of: (item: T) => number) =>
  items.reduce((total, item) => total + of(item), 0);

/**
 * The count of repeats goes before the share, so 2 of 10 stands above 1 of 1. A null share sorts
 * as 0.
 */
const byRepeats = (a: Counted, b: Counted) => b.repeated - a.repeated || (b.share ?? 0) - (a.share ?? 0);

/**
 * Brings instants to one UTC form, in which comparing the text also compares the time.
 */
const iso = (instant: Instant) => new Date(instant).toISOString();

/** From the single repairs that were closed in the period. */
export function summarizeRepeatRepairs<Earlier extends Previous>(
  {
    withUnit,
    ...input
  }: Input<Earlier> & { withUnit: readonly { id: string; engineerId: string | null; unit: string }[] },
  limit = REPEAT_PAIRS_LIMIT,
): RepeatSummary<Earlier> {
  // A set, so a repair followed by several repeats counts once; the number repeated can therefore
  // be lower than the number of pairs.
  const repeated = new Set(input.pairs.map(({ previous }) => previous.id));
  const unitGroups = withUnit.map(({ id, engineerId, unit }) => ({
    engineerId,
    unit,
    closed: 1,
    repeated: repeated.has(id) ? 1 : 0,
  }));
  return summarizeRepeatGroups({ ...input, unitGroups }, limit);
}

/** From repairs that are counted already, by engineer and unit. */
export function summarizeRepeatGroups<Earlier extends Previous>(
  { pairs, closedByEngineer, unitGroups }: Input<Earlier> & { unitGroups: readonly UnitGroup[] },
  limit = REPEAT_PAIRS_LIMIT,
): RepeatSummary<Earlier> {
  const repeatedBy = (id: string) =>
    sum(
      unitGroups.filter(({ engineerId }) => engineerId === id),
      ({ repeated }) => repeated,
    );
  // The two sums have different sources: the closed count takes in repairs that name no unit, the
  // repeated count comes from the unit groups, including those without an engineer.
  const total = counted(
    sum(closedByEngineer, ({ closed }) => closed),
    sum(unitGroups, ({ repeated }) => repeated),
  );
  // Repairs without an engineer stay in the totals but get no row. The id settles the order of
  // engineers with equal names, and the pairs are copied because sort works in place.
  return {
    ...total,
    withUnit: sum(unitGroups, ({ closed }) => closed),
    engineers: closedByEngineer
      .flatMap(({ engineer, closed }) =>
        engineer && closed > 0
          ? [{ id: engineer.id, fullName: engineer.fullName, ...counted(closed, repeatedBy(engineer.id)) }]
          : [],
      )
      .sort(
        (a, b) => byRepeats(a, b) || a.fullName.localeCompare(b.fullName, "ru") || (a.id < b.id ? -1 : 1),
      ),
    units: unitsOf(unitGroups),
    pairs: [...pairs]
      .sort(
        (a, b) => iso(b.createdAt).localeCompare(iso(a.createdAt)) || a.number.localeCompare(b.number, "ru"),
      )
      .slice(0, limit)
      .map(({ requestId, number, createdAt, machine, unit, days, previous }) => ({
        requestId,
        number,
        createdAt: iso(createdAt),
        machine,
        unit,
        days,
        previous: { ...previous, closedAt: iso(previous.closedAt) },
      })),
    pairsTotal: pairs.length,
  };
}

/** One unit is written in several ways; the most frequent one stands for it. */
function unitsOf(groups: readonly UnitGroup[]): RepeatSummary["units"] {
  const units = new Map<string, { closed: number; repeated: number; forms: Map<string, number> }>();
  for (const { unit, closed, repeated } of groups) {
    const key = failedUnitKey(unit);
    // A unit without letters or digits gets no row here, though its repairs still count in the
    // totals.
    if (!key) continue;
    const known = units.get(key) ?? { closed: 0, repeated: 0, forms: new Map<string, number>() };
    units.set(key, known);
    known.closed += closed;
    known.repeated += repeated;
    const form = unit.trim().replace(/\s+/g, " ");
    // Spellings are weighted by closed repairs, not by groups: one group of 5 outweighs two groups
    // of 1.
    known.forms.set(form, (known.forms.get(form) ?? 0) + closed);
  }
  return [...units.values()]
    .map(({ closed, repeated, forms }) => {
      // On equal weight the first in Russian order wins, so the name does not depend on the order
      // of the input.
      const [[unit] = [""]] = [...forms].sort(([a, x], [b, y]) => y - x || a.localeCompare(b, "ru"));
      return { unit, ...counted(closed, repeated) };
    })
    .sort((a, b) => byRepeats(a, b) || b.closed - a.closed || a.unit.localeCompare(b.unit, "ru"));
}
