import { createContext, type ReactNode, useContext } from "react";
import type { ActionQueue } from "./actionQueue";
import type { NewAction, QueuedAction } from "./queuedAction";
import { saveActions } from "./queueStorage";
import { useFieldQueues } from "./uploadProvider";
import { useRequestItems } from "./useQueue";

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

/** Gives the function that hands a step to the queue. It completes once the step is on the phone's disk. */
export function useKeepStep(): (step: NewAction) => Promise<void> {
  const { actions, start } = useFieldQueues();
  return async (step) => {
    // What the queue had before must be read first: its list is written whole.
    await start();
    actions.enqueue(step);
    await saveActions(actions.snapshot());
  };
}
