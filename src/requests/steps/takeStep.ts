import type { QueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError, OfflineError } from "@/core/errors";
import { inTime } from "@/core/http";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionQueue } from "@/sync/actionQueue";
import { newStep } from "@/sync/queuedAction";
import { keepForLater } from "../keepForLater";
import { readRequest } from "../queries";
import { noteOwnChange, versionInHand } from "../shownRequest";
import { stepTaken } from "../stepTaken";
import { codeOf, tellRefusal } from "./refusals";
import { actionDoneMessage, type ImmediateStep } from "./stepRules";

interface Hands {
  userId: string;
  queue: ActionQueue;
  queries: QueryClient;
}

/** How long the user waits to hear whether a step without an answer was taken. */
const LOOK_MS = 8000;

const OUTDATED = ["STALE_VERSION", "INVALID_TRANSITION", "NOT_ASSIGNEE"];

/**
 * Takes the request one step further: at once, or through the queue when the line fails. It completes when the user
 * has closed the message about it, so that a second tap does not take the step after this one as well.
 */
export async function takeStep(code: ImmediateStep, request: RequestDetail, hands: Hands): Promise<void> {
  const { userId, queue, queries } = hands;
  const failure = await send(code, request, hands).then(
    () => null,
    (error: Error) => error,
  );
  if (!failure || (code === "START" && (await isStarted(request, hands))))
    return tell("Готово", actionDoneMessage(code, request.number));
  if (code !== "START" && isTemporaryError(failure)) {
    return keepForLater(queue, newStep(code, userId, request));
  }
  if (OUTDATED.includes(codeOf(failure))) void queries.invalidateQueries({ queryKey: ["requests"] });
  return tellRefusal(failure, "Действие не выполнено");
}

/** Whoever works alone has started his requests himself: only the answer was lost. */
async function isStarted({ id }: RequestDetail, { userId, queries }: Hands): Promise<boolean> {
  const now = await inTime(LOOK_MS, readRequest(queries, id)).catch(() => null);
  if (!now || now.status === "DRAFT" || now.assignedTo?.id !== userId) return false;
  void queries.invalidateQueries({ queryKey: ["requests"] });
  return true;
}

async function send(code: ImmediateStep, request: RequestDetail, hands: Hands): Promise<void> {
  const { userId, queue, queries } = hands;
  const { id } = request;
  const own = queue.forRequest(id).filter((step) => step.userId === userId);
  // The server has to hear of the accept first, so the arrival joins it in the queue.
  if (code === "ARRIVE" && own.some((step) => step.code === "ACCEPT" && step.status !== "failed")) {
    throw new OfflineError();
  }

  await api(at("requests", id, code.toLowerCase()), {
    method: "POST",
    ifMatch: versionInHand(queries, request),
  });

  if (code === "START") noteOwnChange(queries, id);
  else stepTaken(newStep(code, userId, request), { queue, queries });
  void queries.invalidateQueries({ queryKey: ["requests"] });
  void queries.invalidateQueries({ queryKey: ["fleet", "field-work", id] });
}
