import { useSession } from "@/core/session";
import { useQueuedActions } from "@/sync/actionProvider";
import type { QueuedAction } from "@/sync/queuedAction";
import { useQueuedPhotos } from "@/sync/uploadProvider";
import type { QueuedPhoto } from "@/sync/uploadQueue";

// A phone may be shared: what others have left on it is theirs.

/** The signed-in user's steps of the request that are still on the phone. */
export function useOwnSteps(requestId: string): QueuedAction[] {
  const userId = useSession().user?.id;
  return useQueuedActions(requestId).filter((step) => step.userId === userId);
}

/** The signed-in user's photos of the request that are still on the phone. */
export function useOwnPhotos(requestId: string): QueuedPhoto[] {
  const userId = useSession().user?.id;
  return useQueuedPhotos(requestId).filter((photo) => photo.userId === userId);
}
