import type { Query } from "./readNow";

/** How a deed shows on the server, for when its answer is lost: the record on which its button stands, and how. */
export interface Taken<Answer = unknown> {
  record: Query<unknown>;
  /** Gives the lost answer if the deed shows. `before` is what was there at the press. Pure, and called often. */
  seen(now: unknown, before: unknown): Answer | undefined;
  /** Once more would add a second one. */
  adds?: Addition;
  /** Takes something out of a list: the next entry slides into its place. */
  removes?: true;
}

/** What a deed adds. Deeds of different names are never taken for one another, though they share a record. */
export interface Addition {
  /** With its subject where the record has several: "order", or "repeat 17". */
  name: string;
  /** The entries among which it shows, unless it is no entry of its own. */
  among?(record: unknown): readonly { id: string }[];
}

/**
 * Why a change needs no record. `onPhone`: a queue of the phone keeps it, or only its answer is wanted, such as a file.
 * `repeatable`: once more does no harm, and it shows nowhere. `signsIn`: it signs in or out, and belongs to no sign-in.
 */
export type NoRecord = "onPhone" | "repeatable" | "signsIn";

/** For what the others don't say. */
export const taken = <T, Answer>(
  record: Query<T>,
  seen: (now: T, before: T | undefined) => Answer | undefined,
): Taken<Answer> => ({ record, seen }) as Taken<unknown> as Taken<Answer>;

/**
 * As `taken`, for what adds something that is no entry of its own, such as a booking. `name` is that of an `Addition`:
 * sent again in other words, it is told instead.
 */
export const books = <T, Answer>(
  name: string,
  record: Query<T>,
  seen: (now: T, before: T | undefined) => Answer | undefined,
): Taken<Answer> => ({ ...taken(record, seen), adds: { name } });

/** The record has reached a state in which it was not at the press. */
export const becomes = <T>(record: Query<T>, is: (record: T) => boolean): Taken<T> =>
  taken(record, (now, before) => (is(now) && !(before !== undefined && is(before)) ? now : undefined));

/** The record is as it was sent. For settings, which may be saved as they were. */
export const holds = <T>(record: Query<T>, is: (record: T) => boolean): Taken<T> =>
  taken(record, (now) => (is(now) ? now : undefined));

/** As `holds`, for a body whose fields stand in the record under the same names. */
export const keeps = <T extends object>(
  record: Query<T>,
  sent: Partial<Record<keyof T, unknown>>,
): Taken<T> => holds(record, (now) => hasKept(now, sent));

/** Whether a record has all that was sent, as the server keeps it: trimmed, and emptied as null. */
export function hasKept(record: object | null | undefined, sent: object): boolean {
  return Object.entries(sent).every(
    ([name, value]) =>
      value === undefined || kept((record as Record<string, unknown>)?.[name]) === kept(value),
  );
}

function kept(value: unknown): string {
  const plain = JSON.stringify(value, (_name, part) => {
    if (typeof part === "string") return part.trim() || null;
    if (Array.isArray(part) || !part || typeof part !== "object") return part;
    // The order of fields means nothing, and neither does one that is empty.
    const fields = Object.entries(part).filter(([, field]) => kept(field) !== "null");
    return Object.fromEntries(fields.sort(([a], [b]) => (a < b ? -1 : 1)));
  });
  return plain ?? "null";
}

/** The record no longer holds the entry that the press took out of it. */
export const vanishes = <T>(
  record: Query<T>,
  entriesOf: (record: T) => readonly { id: string }[],
  gone: string,
): Taken<T> => ({
  ...becomes(record, (now) => !entriesOf(now).some(({ id }) => id === gone)),
  removes: true,
});

/** The record holds an entry like this one that was not there at the press. `name` is that of an `Addition`. */
export const appears = <T, Entry extends { id: string }>(
  name: string,
  record: Query<T>,
  entriesOf: (record: T) => readonly Entry[],
  is: (entry: Entry) => boolean,
): Taken<Entry> => ({
  ...taken(record, (now, before) => {
    // Without a list of what was there, an older entry could pass for the new one.
    const known = before && entriesOf(before).map(({ id }) => id);
    return known && entriesOf(now).find((entry) => !known.includes(entry.id) && is(entry));
  }),
  adds: { name, among: entriesOf as (record: unknown) => readonly Entry[] },
});
