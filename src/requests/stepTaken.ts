import type { QueryClient } from "@tanstack/react-query";
import { readAgain } from "@/core/readAgain";
import type { ActionQueue } from "@/sync/actionQueue";
import type { NewAction } from "@/sync/queuedAction";
import { showTakenStep } from "./shownRequest";

interface Hands {
  queue: Pick<ActionQueue, "forRequest" | "remove">;
  queries: QueryClient;
}

/** Settles a step that the server has taken from a screen, past the queue. */
export function stepTaken(step: NewAction, { queue, queries }: Hands): void {
  showTakenStep(queries, step);
  // An earlier try that was refused would still hold back the steps queued behind it.
  for (const { id, code, userId } of queue.forRequest(step.requestId)) {
    if (code === step.code && userId === step.userId) queue.remove(id);
  }
  // What shows at once counts as read, and lacks what only the server knows.
  void readAgain(queries, ["requests"]);
}
