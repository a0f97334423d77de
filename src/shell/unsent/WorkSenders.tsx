/*
 * Mounts a Sender for each queue that sets sendEvery and suits the user's role. The Sender keeps
 * the queue going and, when fewer items wait than before, has the data that they change read
 * again.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { readAgain } from "@/core/readAgain";
import { useSession } from "@/core/session";
import { useSender } from "@/sync/useOutbox";
import type { WorkQueue } from "@/sync/workQueue";
import { WORK_QUEUES } from "./workQueues";

/** Sends the queues that have no runner of their own. */
export function WorkSenders() {
  const role = useSession().user?.role;
  return WORK_QUEUES.map((queue, place) =>
    queue.sendEvery && (!queue.onlyFor || queue.onlyFor === role) ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
      <Sender key={place} of={queue} />
    ) : null,
  );
}

function Sender({ of: queue }: { of: WorkQueue }) {
  const queries = useQueryClient();
  useEffect(() => {
    const { changes } = queue;
    // Refused items do not count as waiting, so a refusal lowers the number just as a delivery
    // does.
    const countWaiting = () => queue.items().filter(({ isRefused }) => !isRefused).length;
    let waiting = countWaiting();
    const follow = () => {
      const before = waiting;
      waiting = countWaiting();
      // From 3 waiting to 2 the data is read again; from 2 to 3 only the count moves.
      if (!changes || waiting >= before) return;
      queue.showTaken?.(queries);
      void readAgain(queries, changes);
    };
    return changes && queue.subscribe(follow);
  }, [queue, queries]);
  useSender(queue, queue.sendEvery);
  return null;
}
