/*
 * Gives three sending queues the common WorkQueue shape, through which the notices and the list of
 * refused work read them. A shared builder works out whose each item is, whether it was refused
 * and what it waits for. Each export spreads that result first and then adds its own start and
 * words, so a key written later replaces a shared one.
 */
import { signedInUserId } from "@/core/tokens";
import { phoneQueues } from "@/requests/uploadProvider";
import { phoneVideos } from "@/sync/phoneVideos";
import { fileWaitsFor, type WaitsFor } from "@/sync/queueRules";
import type { QueueItem, SendingQueue } from "@/sync/sendingQueue";
import type { Listed, WorkQueue } from "@/sync/workQueue";
import { refusedPhotoItems, refusedStepItems, refusedVideoItems } from "./refusedItems";

const { photos, actions, start } = phoneQueues;
const videos = phoneVideos.queue;

function workOf<Item extends QueueItem>(
  queue: SendingQueue<Item>,
  waitsFor: (item: Item) => WaitsFor | null,
  refusedItems: (refused: Item[], listed: Listed) => ReturnType<WorkQueue["refused"]>,
) {
  // An earlier version kept videos that belong to nobody: whoever is signed in sends them.
  const ownerOf = ({ userId }: Item) => userId || (signedInUserId() ?? "");
  const isRefused = ({ status }: Item) => status === "failed";
  return {
    subscribe: (listener: () => void) => queue.subscribe(listener),
    items: () =>
      queue
        .all()
        .map((item) => ({ userId: ownerOf(item), isRefused: isRefused(item), waitsFor: waitsFor(item) })),
    sendNow: () => {
      queue.kick();
      return queue.drain();
    },
    // Ownership is decided by the same ownerOf as in items, so an item without an owner is counted
    // and listed under the same user.
    refused: (userId: string, listed: Listed) =>
      refusedItems(
        queue.snapshot().filter((item) => ownerOf(item) === userId && isRefused(item)),
        listed,
      ),
  };
}

export const photosWork: WorkQueue = {
  ...workOf(photos, fileWaitsFor, (refused, listed) => refusedPhotoItems(photos, refused, listed)),
  start,
  words: ["снимок", "снимка", "снимков"],
  isOnHome: true,
  atSignOut: "снимков",
  countsRefused: true,
};

/**
 * There is no countsRefused here: a refused step is left out of the home notice and the sign-out
 * question, but the removal notice still counts it.
 */
export const stepsWork: WorkQueue = {
  ...workOf(
    actions,
    ({ id }) => actions.waitsFor(id),
    (refused, listed) => refusedStepItems(actions, refused, listed),
  ),
  start,
  words: ["действие", "действия", "действий"],
  isOnHome: true,
  atSignOut: "действий",
};

export const videosWork: WorkQueue = {
  ...workOf(videos, fileWaitsFor, (refused, listed) => refusedVideoItems(videos, refused, listed)),
  start: phoneVideos.start,
  // Has to stand after the spread: it replaces the kick and drain of workOf, and placed earlier it
  // would be overwritten.
  sendNow: () => videos.sendNow(),
  words: ["видео", "видео", "видео"],
  atSignOut: "видео",
};
