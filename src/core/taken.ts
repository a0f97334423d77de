import type { QueryClient } from "@tanstack/react-query";
import { type Query, readNow } from "./readNow";

/** Reads anew, and gives the lost answer if the deed shows. */
export type Look<Answer> = () => Promise<Answer | undefined>;

/** Notes at the press what is there. */
export type Taken<Answer> = (queries: QueryClient) => Look<Answer>;

/** How a deed shows in a record: what was there at the press tells it from what was so before. */
export const taken =
  <T, Answer>(query: Query<T>, seen: (now: T, before: T | undefined) => Answer | undefined): Taken<Answer> =>
  (queries) => {
    const before = queries.getQueryData<T>(query.queryKey);
    return async () => seen(await readNow(queries, query), before);
  };

/** The record has reached a state in which it was not at the press. */
export const becomes = <T>(query: Query<T>, is: (record: T) => boolean): Taken<T> =>
  taken(query, (now, before) => (is(now) && !(before && is(before)) ? now : undefined));

/** The record no longer holds the entry that the press took out of it. */
export const vanishes = <T>(
  query: Query<T>,
  entriesOf: (record: T) => readonly { id: string }[],
  gone: string,
): Taken<T> => becomes(query, (record) => !entriesOf(record).some(({ id }) => id === gone));

/** The record holds an entry like this one that was not there at the press. */
export const appears = <T, Entry extends { id: string }>(
  query: Query<T>,
  entriesOf: (record: T) => readonly Entry[],
  is: (entry: Entry) => boolean,
): Taken<Entry> =>
  taken(query, (now, before) => {
    // Without a list of what was there, an older entry could pass for the new one.
    const known = before && entriesOf(before).map(({ id }) => id);
    return known && entriesOf(now).find((entry) => !known.includes(entry.id) && is(entry));
  });
