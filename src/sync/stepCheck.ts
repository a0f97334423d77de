import { type api, hasRecord } from "@/core/api";
import { at } from "@/core/at";
import { heldFor, isTemporaryError, StrangerError, statusOf } from "@/core/errors";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { surelyLacks } from "./doneSteps";
import { madeRecord } from "./photoSending";
import type { NewAction } from "./queuedAction";

/**
 * The request of what waits on the phone, or nothing when the server refuses to show it. A failure that may pass is
 * passed on: nothing may be given up, nor sent unseen, for it.
 */
export const requestOf = (
  call: typeof api,
  { requestId, userId }: Pick<NewAction, "requestId" | "userId">,
): Promise<RequestDetail | null> =>
  call<RequestDetail>(at("requests", requestId), { user: userId })
    .then(madeRecord)
    .catch((error: unknown) => {
      if (isTemporaryError(error) || statusOf(error) === 401 || heldFor(error)) throw error;
      return null;
    });

/**
 * For `check`. Somebody on the way may say yes to what never reached the server, and the server may say nothing to what
 * it has taken. So when an answer shows no record, the request tells, and only what it surely lacks goes again.
 */
export const inRequest =
  (
    call: typeof api,
    of: Pick<NewAction, "requestId" | "userId">,
    lacks: (request: RequestDetail) => boolean,
  ) =>
  async (answer: unknown): Promise<void> => {
    if (hasRecord(answer)) return;
    const request = await requestOf(call, of);
    if (request && lacks(request)) throw new StrangerError();
  };

/** The same for a step. */
export const stepCheck = (call: typeof api, step: NewAction) =>
  inRequest(call, step, (request) => surelyLacks(step, request));
