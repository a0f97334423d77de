/*
 * Sends one queued step to the server and decides whether a failure leaves it still to be sent. A
 * table picks the way by the step's code: some ways are a plain post, others read the request
 * first, upload photos or accept a certain refusal. When a way fails, the request itself may show
 * that an earlier try got through, and then the failure is dropped. Any other error reaches the
 * caller. The sender keeps no state of its own between steps.
 */
import type { api } from "@/core/api";
import { at } from "@/core/at";
import { statusOf } from "@/core/errors";
import { completionWithParts } from "@/model/requests/unseenParts";
import { AppError } from "@/model/server/errors";
import { isDone, mayBeDone } from "./doneSteps";
import { isFinalRefusal, isPhotoRefusal, madeRecord, sendNeedPhoto } from "./photoSending";
import type { ActionCode, QueuedAction } from "./queuedAction";
import type { QueueFiles, QueueStorage } from "./queueStorage";
import { sendPartNeed } from "./sendPartNeed";
import { requestOf, stepCheck } from "./stepCheck";
import type { NeedPhoto } from "./upgradeQueue";

interface Surroundings {
  api: typeof api;
  files: QueueFiles;
  storage: QueueStorage;
  /** The photos of part needs that something on the way has refused. */
  refusedPhotos: {
    /** Completes when the phone will send it later, whatever happens to its step. */
    add(photo: NeedPhoto): Promise<void>;
    /** Whether a file is still needed there. */
    holds(uri: string): boolean;
  };
}

/** Gives the way in which queued steps go to the server: it completes when the server has the step. */
export function actionSender(surroundings: Surroundings): (step: QueuedAction) => Promise<void> {
  const { api, files, storage, refusedPhotos } = surroundings;
  const post = (step: QueuedAction, path: string, body = step.body) =>
    api(path, { method: "POST", body, user: step.userId, check: stepCheck(api, step) });

  async function postPartNeed(step: QueuedAction): Promise<void> {
    await sendPartNeed(step, {
      create: (requestId, body, idempotencyKey) =>
        api<{ id: string }>(at("requests", requestId, "part-needs"), {
          method: "POST",
          body,
          idempotencyKey,
          user: step.userId,
          check: madeRecord,
        }),
      // A photo refusal that isn't final hands the photo over to `refusedPhotos`, so the rest of
      // the need can go on. Any other error ends this try.
      async upload(needId, uri, id) {
        const { userId, requestId } = step;
        const photo = { id, userId, requestId, needId, uri };
        await sendNeedPhoto(surroundings, photo).catch((error: unknown) => {
          if (!isPhotoRefusal(error) || isFinalRefusal(error)) throw error;
          return refusedPhotos.add(photo);
        });
      },
      // A check that fails counts as a missing file.
      exists: (uri) => files.fileExists(uri).catch(() => false),
      isPermanent: isFinalRefusal,
    });
    // Reached only once the need has been sent, so a failed try keeps its files for the next one.
    // Files that `refusedPhotos` still holds stay too.
    const done = (step.files ?? []).filter((uri) => !refusedPhotos.holds(uri));
    // A copy that can't be forgotten must not fail a step that the server already has.
    await Promise.allSettled(done.map(storage.forgetPhoto));
  }

  async function postSignature(step: QueuedAction): Promise<unknown> {
    const { additionId, ...answer } = step.body ?? {};
    const { signedTotal } = step;
    if (answer.agree && signedTotal !== undefined) {
      const addition = (await requestOf(api, step))?.additions.find(({ id }) => id === additionId);
      // With 5000 signed and 5500 now pending, nothing is sent; 5000 or 4500 goes on. Without a
      // total, or once answered, the server decides.
      if (addition?.status === "PENDING" && addition.total !== null && addition.total > signedTotal) {
        throw new AppError("STALE_VERSION", "Цена изменилась после подписи: подпишите заново");
      }
    }
    return post(step, at("additions", String(additionId), "sign"), answer);
  }

  async function postReceipt(step: QueuedAction): Promise<void> {
    const path = at("part-quotes", String(step.body?.quoteId), "receive-on-site");
    await post(step, path, {}).catch((error: unknown) => {
      // Somebody has already received them.
      if (statusOf(error) !== 409) throw error;
    });
  }

  async function postReport(step: QueuedAction): Promise<unknown> {
    const { body = {}, seenParts } = step;
    // An empty `seenParts` list still causes this read; only a step without the list skips it.
    const request = seenParts && (await requestOf(api, step));
    return post(
      step,
      at("requests", step.requestId, "complete"),
      request ? completionWithParts(body, request, seenParts) : body,
    );
  }

  const toRequest =
    (...path: string[]) =>
    (step: QueuedAction) =>
      post(step, at("requests", step.requestId, ...path));

  // Typed by `ActionCode`, so a new code doesn't compile until it has its way here.
  const ways: Record<ActionCode, (step: QueuedAction) => Promise<unknown>> = {
    ACCEPT: toRequest("accept"),
    ARRIVE: toRequest("arrive"),
    COMPLETE: postReport,
    ADDITION: toRequest("additions"),
    ADDITION_SIGN: postSignature,
    PART_NEED: postPartNeed,
    PART_RECEIVED: postReceipt,
    WARRANTY_MARK: toRequest("commercial-warranty", "field"),
  };

  async function wasDone(step: QueuedAction): Promise<boolean> {
    const request = await requestOf(api, step);
    return !!request && isDone(step, request);
  }

  return async (step) => {
    try {
      await ways[step.code](step);
    } catch (error) {
      // The cheap look at the error comes first, so the request is read only when the refusal can
      // mean a lost answer. If that read throws, its error replaces the refusal.
      if (!mayBeDone(step, error) || !(await wasDone(step))) throw error;
    }
  };
}
