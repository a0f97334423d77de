import type { QueryClient } from "@tanstack/react-query";
import { workApi } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, isTemporaryError, messageOf } from "@/core/errors";
import { tell } from "@/device/dialogs";
import { type ReportBasis, reportBasis } from "@/model/requests/reportBasis";
import type { CompletePayload } from "@/model/requests/reportBodies";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { completionWithParts } from "@/model/requests/unseenParts";
import type { ActionQueue } from "@/sync/actionQueue";
import { type NewAction, newStep } from "@/sync/queuedAction";
import type { WaitsFor } from "@/sync/queueRules";
import { preconditionFailures } from "@/sync/queueTexts";
import { stepCheck } from "@/sync/stepCheck";
import { readRequest, requestDetail } from "../queries";
import { codeOf } from "../steps/refusals";
import { stepTaken } from "../stepTaken";
import { submitErrorMessage, validationDetails } from "./reportChecks";

interface Report {
  request: RequestDetail;
  body: CompletePayload;
  /** The report as the request had it when the form was opened. */
  basis: ReportBasis;
  /** The request's parts that the form has shown. */
  seenParts?: readonly string[] | undefined;
  /** Tells whether photos are still on the phone: the report follows them. */
  hasPhotos(): Promise<boolean>;
}

interface Hands {
  userId: string;
  queue: ActionQueue;
  queries: QueryClient;
}

/**
 * "sent": the server has it. "changed": the user will have to choose between two reports. Else what it waits for in
 * the queue.
 */
export type Outcome = "sent" | "changed" | "refused" | WaitsFor;

/** Hands in the engineer's report: at once, or through the queue when something is in its way. */
export async function sendCompletion(report: Report, hands: Hands): Promise<Outcome> {
  const { request, body, basis, seenParts, hasPhotos } = report;
  const { userId, queue, queries } = hands;
  const { id, number } = request;
  // Those that the engineer has just received show in the request once the server has heard of it.
  const mayLackParts =
    queue.forRequest(id).some(({ code }) => code === "PART_RECEIVED") ||
    queries.getQueryState(requestDetail(id).queryKey)?.isInvalidated;
  const step = {
    ...newStep("COMPLETE", userId, request, { ...body, reportBasis: basis }),
    ...(mayLackParts && seenParts && { seenParts }),
  };
  // The server has to hear of the earlier steps first.
  const isBehind = queue.forRequest(id).some((other) => other.userId === userId && other.status !== "failed");
  // The card shows it as on its way from now on: its user may leave the form meanwhile.
  if (!queue.hold(step)) {
    await tell("Отчёт не сохранён", `Отчёт по заявке ${number} уже ждёт отправки. Этот остался в форме.`);
    return "refused";
  }
  const outcome = (await hasPhotos()) || isBehind ? null : await sendNow(report, step, hands);
  if (outcome === "sent" || outcome === "refused") {
    queue.settle(step.id);
    if (outcome === "sent") stepTaken({ ...step, body }, hands);
    return outcome;
  }
  queue.release(step.id);
  await queue.kept(step.id);
  return outcome ?? queue.waitsFor(step.id) ?? "network";
}

/** Gives nothing when the line has failed. */
async function sendNow(
  { request, body, basis, seenParts }: Report,
  step: NewAction,
  { userId, queue, queries }: Hands,
): Promise<"sent" | "changed" | "refused" | null> {
  try {
    const current = await newest(request, queries);
    if (!isSame(reportBasis(current), basis)) return "changed";
    const ifMatch = current.updatedAt;
    queue.begin(step.id);
    const whole = seenParts ? completionWithParts(body, current, seenParts) : body;
    await workApi(at("requests", request.id, "complete"), {
      method: "POST",
      body: whole,
      ifMatch,
      user: userId,
      check: stepCheck(workApi, { ...step, body: whole, triedAt: step.queuedAt }),
    });
  } catch (failure) {
    if (isTemporaryError(failure)) return null;
    await tellRefusal(failure, queries);
    return "refused";
  }
  return "sent";
}

/**
 * The user's own photos change the version as well, and the request may not have been read since, or not be drawn yet.
 */
async function newest(request: RequestDetail, queries: QueryClient): Promise<RequestDetail> {
  const known = queries.getQueryState(requestDetail(request.id).queryKey);
  if (!known?.isInvalidated) return known?.data ?? request;
  return readRequest(queries, request.id);
}

const isSame = (a: ReportBasis, b: ReportBasis): boolean =>
  a.engineerReport === b.engineerReport &&
  a.engineerHours === b.engineerHours &&
  a.equipmentHoursAtWork === b.equipmentHoursAtWork;

async function tellRefusal(failure: unknown, queries: QueryClient): Promise<void> {
  const code = codeOf(failure);
  const details = failure instanceof ApiError ? failure.details : null;
  const lines =
    code === "VALIDATION_ERROR"
      ? validationDetails(details)
      : code === "TRANSITION_PRECONDITION_FAILED"
        ? preconditionFailures(details)
        : [];
  if (["STALE_VERSION", "INVALID_TRANSITION", "NOT_ASSIGNEE"].includes(code)) {
    void queries.invalidateQueries({ queryKey: ["requests"] });
  }
  const fallback = messageOf(failure, "Не удалось отправить отчёт");
  await tell("Не получилось", lines.join("\n") || submitErrorMessage(code, fallback));
}
