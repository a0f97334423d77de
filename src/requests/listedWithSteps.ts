/*
 * Shows a request in a list with the status its queued steps lead to, leaving other requests'
 * steps aside. The same object comes back when nothing changes.
 */
import type { RequestListItem } from "@/model/requests/requestList";
import type { QueuedAction } from "@/sync/queuedAction";
import { withQueuedSteps } from "@/sync/queueRules";

/** A listed request past those of the steps that are its own. */
export function listedWithSteps<Item extends Pick<RequestListItem, "id" | "status">>(
  item: Item,
  steps: readonly QueuedAction[],
): Item {
  const own = steps.filter(({ requestId }) => requestId === item.id);
  if (own.length === 0) return item;
  // Just the status is read from the result, so the other two fields are neutral fillers.
  const { status } = withQueuedSteps({ status: item.status, availableTransitions: [], arrivedAt: null }, own);
  return status === item.status ? item : { ...item, status };
}
