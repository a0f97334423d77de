import { useSession } from "@/core/session";
import { useQueuedActions } from "@/sync/actionProvider";
import type { QueuedAction } from "@/sync/queuedAction";

// A phone may be shared: what others have left on it is theirs.

/** The signed-in user's steps of the request that are still on the phone. */
export function useOwnSteps(requestId: string): QueuedAction[] {
  const userId = useSession().user?.id;
  return useQueuedActions(requestId).filter((step) => step.userId === userId);
}
