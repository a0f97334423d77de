/*
 * Decides whether a viewer may mark an order's parts as received on site, and builds the queued
 * action that does so. The two are linked by the code "PART_RECEIVED" and the `quoteId` in the
 * body: the check looks for just what `receivedStep` writes, so these must change together.
 */
import type { PartsWait } from "@/model/parts/partsWait";
import type { NewAction, QueuedAction } from "@/sync/queuedAction";

interface Viewer {
  id: string;
  /** He may book the company's stock. */
  mayBook: boolean;
}

/** Whether somebody at the machine can mark the ordered parts as received, past the warehouse. */
export function canReceiveOnSite(
  wait: Pick<PartsWait, "stage" | "quoteId" | "deliveryKind" | "pickupBy" | "receiverId">,
  assigneeId: string | null,
  viewer: Viewer,
  queued: readonly Pick<QueuedAction, "code" | "body">[],
): boolean {
  const { stage, quoteId, deliveryKind, pickupBy, receiverId } = wait;
  // A pickup counts only when the service collects; one by the customer is refused even to a
  // viewer with `mayBook`.
  const comesHere = deliveryKind === "SITE" || (deliveryKind === "PICKUP" && pickupBy === "SERVICE");
  // `mayBook` replaces the test for receiver or assignee but none of the others. A null receiver
  // or assignee matches nobody, as the viewer's id is a string.
  return (
    comesHere &&
    stage !== "QUOTING" &&
    (viewer.mayBook || [receiverId, assigneeId].includes(viewer.id)) &&
    !queued.some(({ code, body }) => code === "PART_RECEIVED" && body?.quoteId === quoteId)
  );
}

export function receivedStep(
  { quoteId }: Pick<PartsWait, "quoteId">,
  request: { id: string; number: string },
  userId: string,
  now: Date,
): NewAction {
  // The id joins the quote and the time in milliseconds: quote "q" one second after the epoch
  // gives "pr-q-1000". `queuedAt` comes from the same `now`, so the two agree.
  return {
    id: `pr-${quoteId}-${now.getTime()}`,
    userId,
    requestId: request.id,
    requestNumber: request.number,
    code: "PART_RECEIVED",
    body: { quoteId },
    queuedAt: now.toISOString(),
  };
}
