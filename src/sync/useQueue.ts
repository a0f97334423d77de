import { notifyManager } from "@tanstack/react-query";
import { useSyncExternalStore } from "react";
import type { QueueItem, SendingQueue } from "./sendingQueue";

type Items<Item extends QueueItem> = Pick<SendingQueue<Item>, "subscribe" | "forRequest">;

/**
 * The live list of a request's items: a new one only when their ids, states or tries have changed. It is heard with the
 * queries' news, or a photo just sent would be missing here before its request shows it.
 */
export function useRequestItems<Item extends QueueItem>(queue: Items<Item>, requestId: string): Item[] {
  const version = useSyncExternalStore(
    (listener) => queue.subscribe(notifyManager.batchCalls(listener)),
    () => versionOf(queue.forRequest(requestId)),
  );
  return itemsAt(queue, requestId, version);
}

function versionOf(items: readonly QueueItem[]): string {
  // A step that is sent again by hand may be refused anew before its screen is drawn: only when and why tell.
  return items
    .map(({ id, status, attempts, triedAt, error }) => [id, status, attempts, triedAt, error].join(":"))
    .join("|");
}

/** The version is there for the compiler: it calls a function again only when an argument has changed. */
function itemsAt<Item extends QueueItem>(queue: Items<Item>, requestId: string, _version: string): Item[] {
  return queue.forRequest(requestId);
}

type AllItems<Item extends QueueItem> = Pick<SendingQueue<Item>, "subscribe" | "snapshot">;

/**
 * The user's items in the queue that a test picks, whatever their requests: a new list only when other items are
 * picked. The test stays the same function.
 */
export function useOwnItems<Item extends QueueItem>(
  queue: AllItems<Item>,
  userId: string | undefined,
  picks: (item: Item) => boolean,
): Item[] {
  const version = useSyncExternalStore(
    (listener) => queue.subscribe(listener),
    () =>
      ownItems(queue, userId, picks)
        .map(({ id }) => id)
        .join("|"),
  );
  return ownItems(queue, userId, picks, version);
}

/** The version is there for the compiler, as above. */
function ownItems<Item extends QueueItem>(
  queue: AllItems<Item>,
  userId: string | undefined,
  picks: (item: Item) => boolean,
  _version?: string,
): Item[] {
  return queue.snapshot().filter((item) => item.userId === userId && picks(item));
}
