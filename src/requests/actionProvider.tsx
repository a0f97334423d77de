import { createContext, type ReactNode, useContext } from "react";
import type { ActionQueue } from "@/sync/actionQueue";
import type { NewAction, QueuedAction } from "@/sync/queuedAction";
import { forgetPhoto } from "@/sync/queueStorage";
import { useRequestItems } from "@/sync/useQueue";
import { useFieldQueues } from "./uploadProvider";

const ActionContext = createContext<ActionQueue | null>(null);

/** Gives the queue of request steps to the screens. It stands inside UploadProvider, which runs both queues. */
export function ActionProvider({ children }: { children: ReactNode }) {
  return <ActionContext value={useFieldQueues().actions}>{children}</ActionContext>;
}

export function useActionQueue(): ActionQueue {
  const queue = useContext(ActionContext);
  if (!queue) throw new Error("useActionQueue вызван вне ActionProvider");
  return queue;
}

/** The request's steps on the phone, of all users, in order. */
export function useQueuedActions(requestId: string): QueuedAction[] {
  return useRequestItems(useActionQueue(), requestId);
}

/** Gives the function that hands a form's step to the queue. When it fails, nothing was kept and the form stays. */
export function useKeepStep(): (step: NewAction) => Promise<void> {
  const queue = useActionQueue();
  return async (step) => {
    queue.enqueue(step);
    await queue.kept(step.id).catch(async (failure) => {
      await Promise.allSettled((step.files ?? []).map(forgetPhoto));
      throw failure;
    });
  };
}
