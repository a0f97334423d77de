import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionCode, NewAction, QueuedAction } from "./queuedAction";
import type { QueuedPhoto } from "./uploadQueue";

const isOpen = (step: QueuedAction): boolean => step.status !== "failed";

const findOpen = (steps: readonly QueuedAction[], code: ActionCode): QueuedAction | undefined =>
  steps.find((step) => step.code === code && isOpen(step));

/** Whether photos have to wait for one of these steps. */
export function holdsPhotos(steps: readonly QueuedAction[]): boolean {
  return !!findOpen(steps, "ACCEPT") || !!findOpen(steps, "ARRIVE");
}

function namesPhoto(step: QueuedAction, photo: QueuedPhoto): boolean {
  const keys = step.body?.photoUploadKeys;
  return step.code === "WARRANTY_MARK" && Array.isArray(keys) && keys.includes(photo.id);
}

/**
 * Of a request's queued steps those that a photo may have to wait for: its own user's, and none behind a step
 * that itself waits for the photo.
 */
export function stepsBeforePhoto(steps: readonly QueuedAction[], photo: QueuedPhoto): QueuedAction[] {
  const own = steps.filter((step) => step.userId === photo.userId);
  const waiting = own.findIndex(
    (step) => isOpen(step) && (step.code === "COMPLETE" || namesPhoto(step, photo)),
  );
  return waiting < 0 ? own : own.slice(0, waiting);
}

/** Whether a step's photos have gone, given the photos of its request that are still on the phone. */
export function photosAllow(step: QueuedAction, photos: readonly QueuedPhoto[]): boolean {
  const own = photos.filter((photo) => photo.userId === step.userId);
  if (step.code === "COMPLETE") return own.length === 0;
  return !own.some((photo) => photo.status !== "failed" && namesPhoto(step, photo));
}

/** The request as it will stand once its queued accept and arrival have gone. */
export function withQueuedSteps<
  R extends Pick<RequestDetail, "status" | "availableTransitions" | "arrivedAt">,
>(request: R, steps: readonly QueuedAction[]): R {
  let shown = request;
  if (shown.status === "ASSIGNED" && findOpen(steps, "ACCEPT")) {
    shown = { ...shown, status: "IN_PROGRESS", availableTransitions: ["ARRIVE"] };
  }
  const arrival = findOpen(steps, "ARRIVE");
  if (shown.status === "IN_PROGRESS" && arrival) {
    const arrivedAt = shown.arrivedAt ?? arrival.queuedAt;
    shown = { ...shown, status: "ON_OBJECT", availableTransitions: ["COMPLETE"], arrivedAt };
  }
  return shown;
}

interface StepKeeper {
  enqueue(step: NewAction, again?: boolean): boolean;
  forRequest(requestId: string): QueuedAction[];
}

/**
 * Hands a step to the queue. Gives nothing when it is kept there, also when the same step of this user already
 * waited, and else the reason why it is not.
 */
export function keepStep(queue: StepKeeper, step: NewAction): string | null {
  const waits = queue
    .forRequest(step.requestId)
    .some((other) => other.code === step.code && other.userId === step.userId && isOpen(other));
  if (queue.enqueue(step, true) || waits) return null;
  return "На этом телефоне такое же действие по заявке ждёт отправки от имени другого сотрудника. Оно уйдёт, когда он войдёт";
}

/** Whether the user's newest step of a request has to wait until a colleague has signed in and sent his own. */
export function isBehindColleague(steps: readonly QueuedAction[], userId: string): boolean {
  const newest = steps.findLastIndex((step) => step.userId === userId);
  return steps.slice(0, newest).some((step) => step.userId !== userId);
}
