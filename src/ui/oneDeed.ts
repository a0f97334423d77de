import { ApiError, isTemporaryError } from "@/core/errors";
import { inTime } from "@/core/http";
import type { Look } from "@/core/taken";
import { newIdempotencyKey } from "@/model/server/ids";

interface Press<Answer> {
  send(key: string): Promise<Answer>;
  /** Finds the deed on the server when its answer was lost. */
  look?: Look<Answer> | undefined;
}

interface Unanswered<Answer> {
  input: string;
  look: Look<Answer>;
}

/** Right after a lost answer the line may be dead: nobody waits for a second time-out to hear of the first. */
export const LOOK_MS = 8000;

/** Said by the server, as far as callers are concerned: they show its refusals, and call all else a lost network. */
const DONE_BEFORE = new ApiError(409, {
  code: "DONE_BEFORE",
  message: "Прошлая отправка всё-таки дошла до сервера. Проверьте, что получилось, и повторите, если нужно",
});

/**
 * Sends presses so that none is done twice. A lost answer says nothing: the server may have done the work. So the same
 * input keeps its key, and as long as a press has had no answer, the server is asked whether its deed shows before
 * anything is said or sent again.
 */
export function oneDeed<Answer>() {
  let last: { input: string; key: string } | null = null;
  let unanswered: Unanswered<Answer> | null = null;

  /** What became of the press without an answer; nothing while its deed does not show. */
  async function lostAnswer(input: string): Promise<{ answer: Answer } | null> {
    if (!unanswered) return null;
    const answer = await unanswered.look();
    if (answer === undefined) return null;
    const isSame = unanswered.input === input;
    unanswered = null;
    last = null;
    if (!isSame) throw DONE_BEFORE;
    return { answer };
  }

  return async (entered: unknown, { send, look }: Press<Answer>): Promise<Answer> => {
    const input = JSON.stringify(entered) ?? "";
    const before = await lostAnswer(input);
    if (before) return before.answer;
    if (last?.input !== input) last = { input, key: newIdempotencyKey() };
    try {
      const answer = await send(last.key);
      last = null;
      unanswered = null;
      return answer;
    } catch (failure) {
      const isLost = isTemporaryError(failure);
      if (isLost && look) unanswered = { input, look };
      // The refusal may be that of a deed whose answer was lost: it can't be done again.
      const found = await inTime(LOOK_MS, lostAnswer(input)).catch((error: unknown) => {
        if (error === DONE_BEFORE) throw error;
        return null;
      });
      if (found) return found.answer;
      if (!isLost) {
        last = null;
        unanswered = null;
      }
      throw failure;
    }
  };
}
