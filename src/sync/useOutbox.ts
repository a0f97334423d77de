import { useEffect, useSyncExternalStore } from "react";
import type { Outbox, Refused } from "@/core/outbox";
import { useSession } from "@/core/session";
import { onFront } from "./onFront";

interface Sendable {
  sendNow(): unknown;
  items(): readonly unknown[];
}

/**
 * Sends a queue while somebody is signed in: at once, each time the app comes to the front, and every so many
 * milliseconds while it holds anything.
 */
export function useSender(queue: Sendable, everyMs?: number): void {
  const userId = useSession().user?.id;
  useEffect(() => {
    if (userId === undefined) return;
    const send = () => void queue.sendNow();
    send();
    const stop = onFront(send);
    const timer = everyMs && setInterval(() => queue.items().length > 0 && send(), everyMs);
    return () => {
      stop();
      if (timer) clearInterval(timer);
    };
  }, [queue, userId, everyMs]);
}

/** The user's items that wait in an outbox, oldest first. */
export function useWaiting<Item extends { userId: string }>(
  outbox: Outbox<Item>,
  userId: string | undefined,
): Item[] {
  const items = useSyncExternalStore(outbox.subscribe, outbox.pending);
  return items.filter((item) => item.userId === userId);
}

/** The user's items in an outbox that the server has refused, oldest first. */
export function useRefused<Item extends { userId: string }>(
  outbox: Outbox<Item>,
  userId: string | undefined,
): Refused<Item>[] {
  const items = useSyncExternalStore(outbox.subscribe, outbox.refused);
  return items.filter((item) => item.userId === userId);
}
