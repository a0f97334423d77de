import { useSession } from "@/core/session";
import type { RequestListItem } from "@/model/requests/requestList";
import { useActionQueue } from "@/requests/actionProvider";
import { listedWithSteps } from "@/requests/listedWithSteps";
import type { QueuedAction } from "@/sync/queuedAction";
import { useOwnItems } from "@/sync/useQueue";

const movesOn = ({ code, status }: QueuedAction) =>
  status !== "failed" && (code === "ACCEPT" || code === "ARRIVE");

/** The listed requests as they will stand once the user's steps have gone, like their cards. */
export function useWithOwnSteps(items: RequestListItem[]): RequestListItem[] {
  const steps = useOwnItems(useActionQueue(), useSession().user?.id, movesOn);
  return steps.length === 0 ? items : items.map((item) => listedWithSteps(item, steps));
}
