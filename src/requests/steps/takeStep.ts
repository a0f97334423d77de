import { type QueryClient, useIsMutating } from "@tanstack/react-query";
import { workApi } from "@/core/api";
import { at } from "@/core/at";
import { isTemporaryError, OfflineError } from "@/core/errors";
import { readAgain } from "@/core/readAgain";
import { becomes, type Taken } from "@/core/taken";
import { tell } from "@/device/dialogs";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionQueue } from "@/sync/actionQueue";
import { newStep } from "@/sync/queuedAction";
import { stepCheck } from "@/sync/stepCheck";
import { keepForLater } from "../keepForLater";
import { requestDetail } from "../queries";
import { noteOwnChange, versionInHand } from "../shownRequest";
import { stepTaken } from "../stepTaken";
import { codeOf, tellRefusal } from "./refusals";
import { actionDoneMessage, type ImmediateStep } from "./stepRules";

interface Hands {
  userId: string;
  queue: ActionQueue;
  queries: QueryClient;
}

const OUTDATED = ["STALE_VERSION", "INVALID_TRANSITION", "NOT_ASSIGNEE"];

const stepsOf = (requestId: string) => ["step", requestId];

/** Sends a step so that every card of its request knows of it, also one that is opened meanwhile. */
export const sendStep = (queries: QueryClient, requestId: string, call: () => Promise<unknown>) =>
  queries
    .getMutationCache()
    .build(queries, { mutationKey: stepsOf(requestId), mutationFn: call })
    .execute(undefined);

export const useIsStepSent = (requestId: string): boolean =>
  useIsMutating({ mutationKey: stepsOf(requestId) }) > 0;

/**
 * Takes the request one step further: at once, or through the queue when the line fails. It completes when the user
 * has closed the message about it.
 */
export async function takeStep(
  code: Exclude<ImmediateStep, "START">,
  request: RequestDetail,
  hands: Hands,
): Promise<void> {
  const { userId, queue, queries } = hands;
  const failure = await sendStep(queries, request.id, () => send(code, request, hands)).then(
    () => null,
    (error: Error) => error,
  );
  if (!failure) return tell("Готово", actionDoneMessage(code, request.number));
  if (isTemporaryError(failure)) return keepForLater(queue, newStep(code, userId, request));
  if (OUTDATED.includes(codeOf(failure))) void queries.invalidateQueries({ queryKey: ["requests"] });
  return tellRefusal(failure, "Действие не выполнено");
}

async function send(
  code: Exclude<ImmediateStep, "START">,
  request: RequestDetail,
  { userId, queue, queries }: Hands,
): Promise<void> {
  const { id } = request;
  const own = queue.forRequest(id).filter((step) => step.userId === userId);
  // The server has to hear of the accept first, so the arrival joins it in the queue.
  if (code === "ARRIVE" && own.some((step) => step.code === "ACCEPT" && step.status !== "failed")) {
    throw new OfflineError();
  }
  const step = newStep(code, userId, request);
  await callStep(code, request, queries, stepCheck(workApi, step));
  stepTaken(step, { queue, queries });
  void readAgain(queries, ["fleet", "field-work", id]);
}

/** Takes up a request that its user has made for himself. No queue keeps that. */
export async function start(request: RequestDetail, queries: QueryClient): Promise<void> {
  await callStep("START", request, queries);
  noteOwnChange(queries, request.id);
  void readAgain(queries, ["requests"]);
  void readAgain(queries, ["fleet", "field-work", request.id]);
}

export const isStarted = ({ id }: RequestDetail, userId: string | undefined): Taken<unknown> =>
  becomes(requestDetail(id), ({ status, assignedTo }) => status !== "DRAFT" && assignedTo?.id === userId);

const callStep = (
  code: ImmediateStep,
  request: RequestDetail,
  queries: QueryClient,
  check?: (answer: unknown) => unknown,
) =>
  workApi(at("requests", request.id, code.toLowerCase()), {
    method: "POST",
    ifMatch: versionInHand(queries, request),
    check,
  });
