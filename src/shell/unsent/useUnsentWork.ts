import { useSyncExternalStore } from "react";
import type { Listed } from "@/sync/workQueue";
import { type Held, heldOf, signOutQuestion, type Unsent } from "./outboxNotice";
import { WORK_QUEUES } from "./workQueues";

const heldNow = (): Held[] => WORK_QUEUES.map((queue) => heldOf(queue.items()));
const withQueues = (held: readonly Held[]): Unsent[] =>
  WORK_QUEUES.map((queue, place) => ({ queue, held: held[place] ?? {} }));

function subscribe(listener: () => void): () => void {
  const ends = WORK_QUEUES.map((queue) => queue.subscribe(listener));
  return () => {
    for (const end of ends) end();
  };
}

/** How much of whose work each queue holds. It draws anew only when a number changes. */
export function useUnsentWork(): Unsent[] {
  return withQueues(JSON.parse(useSyncExternalStore(subscribe, () => JSON.stringify(heldNow()))));
}

/** What the server has refused of the user's work. Photos of a request may share an entry. */
export function useRefusedWork(userId: string | undefined, listed: Listed) {
  const version = useSyncExternalStore(subscribe, () => JSON.stringify(refusedWork(userId, listed)));
  return refusedWork(userId, listed, version);
}

/** The version is there for the compiler: it calls a function again only when an argument has changed. */
function refusedWork(userId: string | undefined, listed: Listed, _version?: string) {
  if (userId === undefined) return { count: 0, items: [] };
  return {
    count: heldNow().reduce((sum, held) => sum + (held[userId]?.refused ?? 0), 0),
    items: WORK_QUEUES.flatMap((queue) => queue.refused(userId, listed)),
  };
}

/** Reads what earlier runs left in the queues. Most of them begin with a sign-in, and there may be none. */
export const startWork = () => Promise.all(WORK_QUEUES.map((queue) => queue.start()));

/** Right after the start the lists of what waits may not have been read yet. */
export async function askBeforeSignOut(userId: string) {
  await startWork();
  return signOutQuestion(withQueues(heldNow()), userId);
}
