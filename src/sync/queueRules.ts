import type { HeldFor } from "@/core/errors";
import { STATUS_META } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionCode, NewAction, QueuedAction } from "./queuedAction";
import type { QueueItem } from "./sendingQueue";
import type { QueuedPhoto } from "./uploadQueue";
import type { QueuedVideo } from "./videoQueue";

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

/** Whether a step may not go before a photo of its request has left the phone. */
function waitsForPhoto(step: QueuedAction, photo: QueuedPhoto): boolean {
  if (photo.userId !== step.userId) return false;
  return step.code === "COMPLETE" || (photo.status !== "failed" && namesPhoto(step, photo));
}

/** Whether a step's photos have gone, given the photos of its request that are still on the phone. */
export const photosAllow = (step: QueuedAction, photos: readonly QueuedPhoto[]): boolean =>
  !photos.some((photo) => waitsForPhoto(step, photo));

/**
 * What has to happen before a step goes: a network comes, its user does something, he is given access again, or a
 * colleague signs in.
 */
export type WaitsFor = "network" | HeldFor | "colleague";

const holdOf = ({ status, heldFor }: QueueItem): HeldFor | undefined =>
  status === "failed" ? "user" : heldFor;

/** What a photo or a video waits for; nothing while it is being sent. */
export function fileWaitsFor(file: QueuedPhoto | QueuedVideo): WaitsFor | null {
  if (file.status === "uploading") return null;
  return holdOf(file) ?? "network";
}

/** All that has to go with a step or before it. */
function beforeIt(step: QueuedAction, steps: readonly QueuedAction[], photos: readonly QueuedPhoto[]) {
  const upToIt = steps.slice(0, steps.findIndex(({ id }) => id === step.id) + 1);
  const own = upToIt.filter(({ userId }) => userId === step.userId);
  const its = photos.filter((photo) => own.some((other) => waitsForPhoto(other, photo)));
  return { upToIt, own, its };
}

/**
 * What a step waits for, itself or behind others, given all that the phone holds of its request; nothing while it is
 * being sent.
 */
export function waitsFor(
  step: QueuedAction,
  steps: readonly QueuedAction[],
  photos: readonly QueuedPhoto[],
): WaitsFor | null {
  if (step.status === "sending") return null;
  const { upToIt, own, its } = beforeIt(step, steps, photos);
  const holds = [...own, ...its].map(holdOf);
  if (holds.includes("user")) return "user";
  if (holds.includes("access")) return "access";
  return own.length < upToIt.length ? "colleague" : "network";
}

/** The same as its user reads it: "photos" when only those that the server has refused hold the step. */
export function shownWait(
  step: QueuedAction,
  steps: readonly QueuedAction[],
  photos: readonly QueuedPhoto[],
): ShownWait {
  const waits = waitsFor(step, steps, photos);
  if (waits !== "user") return waits;
  const { upToIt, its } = beforeIt(step, steps, photos);
  const isRefused = ({ status }: QueuedPhoto) => status === "failed";
  const isOther = upToIt.some(holdOf) || its.some((photo) => holdOf(photo) && !isRefused(photo));
  return isOther ? "user" : "photos";
}
export type ShownWait = WaitsFor | "photos" | null;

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

/** The request as it will stand once its queued report has gone, too: what is asked for now arrives after that. */
export function withQueuedReport<R extends Pick<RequestDetail, "status">>(
  request: R,
  steps: readonly QueuedAction[],
): R {
  const isReported = findOpen(steps, "COMPLETE") && !STATUS_META[request.status].terminal;
  return isReported ? { ...request, status: "COMPLETED_BY_ENGINEER" } : request;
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
