/** What is ticked of a request. */
export interface Ticks {
  /** In the order of ticking. */
  rowIds: readonly string[];
  photos: readonly string[];
}

/** What the user has ticked himself. */
export type Own<T extends Ticks> = T & {
  /** Once it is saved: the version of the record that it replaces. It counts until the new one is there. */
  replaces?: string | null;
};

interface Offered {
  rows: readonly { id: string }[];
  photos: readonly string[];
}

/** What counts as ticked: the user's own choice, or else the saved one, and of it only what the request still has. */
export function shownTicks<T extends Ticks>(
  own: Own<T> | null,
  saved: T,
  savedVersion: string | null,
  offered: Offered,
): T {
  const stands = own && (own.replaces === undefined || own.replaces === savedVersion);
  const { rowIds, photos } = stands ? own : saved;
  return {
    ...(stands ? own : saved),
    rowIds: rowIds.filter((id) => offered.rows.some((row) => row.id === id)),
    photos: photos.filter((photo) => offered.photos.includes(photo)),
    replaces: undefined,
  };
}

export const toggled = (list: readonly string[], one: string): readonly string[] =>
  list.includes(one) ? list.filter((other) => other !== one) : [...list, one];
