import { useSession } from "@/core/session";
import type { QueuedAction } from "@/sync/queuedAction";
import { type ShownWait, shownWait } from "@/sync/queueRules";
import { useQueuedActions } from "../actionProvider";
import { useQueuedPhotos } from "../uploadProvider";

// A phone may be shared: what others have left on it is theirs.

/** A step on the phone with what it waits for; nothing while it is being sent. */
export type OwnStep = QueuedAction & { waitsFor: ShownWait };

/** The signed-in user's steps of the request that are still on the phone. */
export function useOwnSteps(requestId: string): OwnStep[] {
  const userId = useSession().user?.id;
  const all = useQueuedActions(requestId);
  const photos = useQueuedPhotos(requestId);
  return all
    .filter((step) => step.userId === userId)
    .map((step) => ({ ...step, waitsFor: shownWait(step, all, photos) }));
}
