import type { NotificationItem } from "@/model/notifications/notifications";

/** So many are shown one by one; a summary tells of the rest. */
export const MAX_SHOWN = 3;

interface Picked {
  show: NotificationItem[];
  more: number;
  /** What was created until then is never shown again. */
  since: string;
}

/** What the user has not seen yet, in the open app or as a push. The first check only takes note of the time. */
export function pickToShow(
  items: readonly NotificationItem[],
  since: string | null,
  now: Date,
  pushed: ReadonlySet<string> = new Set(),
): Picked {
  const latest = items
    .map(({ createdAt }) => createdAt)
    .sort(byTime)
    .at(-1);
  if (since === null) return { show: [], more: 0, since: latest ?? now.toISOString() };
  const fresh = items
    .filter(({ id, readAt, createdAt }) => readAt === null && byTime(createdAt, since) > 0 && !pushed.has(id))
    .sort((a, b) => byTime(a.createdAt, b.createdAt));
  return {
    show: fresh.slice(0, MAX_SHOWN),
    more: Math.max(0, fresh.length - MAX_SHOWN),
    since: latest && byTime(latest, since) > 0 ? latest : since,
  };
}

// Not as texts: the server may write the same instant otherwise than the phone.
const byTime = (a: string, b: string) => Date.parse(a) - Date.parse(b);
