import type { QueryClient, QueryKey } from "@tanstack/react-query";
import type { Outbox } from "@/core/outbox";
import type { Role } from "@/model/company/companies";
import type { RequestListItem } from "@/model/requests/requestList";
import type { Line } from "@/ui/Lines";
import type { WaitsFor } from "./queueRules";
import { outboxWays, type RefusedItem, type WayOut } from "./refusedItem";

/** The requests that the user's list shows, as far as a text about his work needs them. */
export type Listed = readonly Pick<RequestListItem, "id" | "number">[] | undefined;

/** A queue of what users made on the phone and the server must still get, as the app speaks of it and sends it. */
export interface WorkQueue {
  /** Its word after 1, 2 and 5: "1 снимок", "2 снимка", "5 снимков". */
  words: readonly [one: string, few: string, many: string];
  /** Stands before the count, where the word alone does not say enough: "смена — 2 отметки". */
  before?: string;
  /** Whether the notice of unsent work above the home's lists counts it. */
  isOnHome?: boolean;
  /** Its word in the question before a sign-out: "снимков: 2". That does not name a queue without one. */
  atSignOut?: string;
  /** Whether what the server has refused still counts as unsent. */
  countsRefused?: boolean;
  subscribe(listener: () => void): () => void;
  /** Reads what an earlier run of the app left. */
  start(): Promise<unknown>;
  /** All that it holds, whoever's it is. */
  items(): readonly { userId: string; isRefused: boolean; waitsFor?: WaitsFor | null }[];
  /** Tries all that may go, and completes when it was tried. */
  sendNow(): Promise<unknown>;
  /** What the server has refused of a user's work, with the ways out. */
  refused(userId: string, listed: Listed): RefusedItem[];
  /**
   * In milliseconds. The queue is then sent when a user signs in, each time the app comes to the front, and so often
   * while it holds anything. One without it sees to that itself.
   */
  sendEvery?: number;
  /** Only for users of this role is it sent by itself. */
  onlyFor?: Role;
  /** The server's data that change when something has gone. */
  changes?: QueryKey;
  /** Shows there what the server has just taken: on a weak line it may be long until they are read again. */
  showTaken?(queries: QueryClient): void;
}

type Words = Pick<
  WorkQueue,
  | "words"
  | "before"
  | "isOnHome"
  | "atSignOut"
  | "countsRefused"
  | "sendEvery"
  | "onlyFor"
  | "changes"
  | "showTaken"
>;

/** What a refused item is, and what its user wrote there. */
interface Described {
  key: string;
  title: string;
  details: string[];
  /** The screen that shows what the server has instead. */
  shownAt?: WayOut;
}

/** An outbox as such a queue. */
export function outboxWork<Item extends { userId: string }>(
  outbox: Outbox<Item>,
  { describe, ...words }: Words & { describe(item: Item): Described },
): WorkQueue {
  return {
    ...words,
    subscribe: outbox.subscribe,
    start: outbox.start,
    items: () => [
      ...outbox.refused().map(({ userId }) => ({ userId, isRefused: true })),
      ...outbox.pending().map(({ userId }) => ({ userId, isRefused: false })),
    ],
    sendNow: () => outbox.flush(),
    refused: (user) =>
      outbox
        .refused()
        .filter(({ userId }) => userId === user)
        .map((item) => {
          const { key, title, details, shownAt } = describe(item);
          const written = details.map((text): Line => ({ text, kind: "secondary" }));
          const lines = [{ text: title, tone: "crit" } as const, item.refusal, ...written];
          return { key, lines, ways: [...(shownAt ? [shownAt] : []), ...outboxWays(outbox, [item])] };
        }),
  };
}
