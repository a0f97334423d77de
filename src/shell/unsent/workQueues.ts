import { inspectionsWork } from "@/fleet/campaigns/inspectionOutbox";
import { reportsWork } from "@/operator/reportOutbox";
import { shiftWork } from "@/operator/shiftOutbox";
import type { WorkQueue } from "@/sync/workQueue";
import { feedbackWork } from "../feedback/feedbackOutbox";
import { photosWork, stepsWork, videosWork } from "./fieldWork";

/**
 * All that waits on the phone for the server, in the order in which users read of it. The notices of unsent and of
 * refused work, the question before a sign-out, the warning before the app is removed and the sending follow this
 * list.
 *
 * A new queue is a line here and a file in its own folder, such as `feedbackOutbox.ts`:
 * - `userOutbox` keeps and sends its items. What sends them and reads files is handed in, so that `surviveFaults` can
 *   try the queue on a phone where everything fails now and then.
 * - A form awaits `keep`: when that fails, nothing was kept, and what was typed stays. It calls `flush` afterwards, as
 *   `queueInspection` does. One that tells its user whether the server has it tries that first and keeps what got no
 *   answer, under the same key, as `sendFeedback` does.
 * - `outboxWork` says how the app speaks of it and how often it is sent.
 */
export const WORK_QUEUES: readonly WorkQueue[] = [
  photosWork,
  videosWork,
  inspectionsWork,
  stepsWork,
  feedbackWork,
  reportsWork,
  shiftWork,
];
