import type { QueryClient } from "@tanstack/react-query";
import { api } from "@/core/api";
import { at } from "@/core/at";
import { ApiError, isTemporaryError, messageOf } from "@/core/errors";
import { tell } from "@/device/dialogs";
import type { CompletePayload } from "@/model/requests/completionBodies";
import { type ReportBasis, reportBasis } from "@/model/requests/reportBasis";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { ActionQueue } from "@/sync/actionQueue";
import { newStep } from "@/sync/queuedAction";
import { isBehindColleague } from "@/sync/queueRules";
import { preconditionFailures } from "@/sync/queueTexts";
import { readRequest, requestDetail } from "../queries";
import { codeOf } from "../steps/refusals";
import { stepTaken } from "../stepTaken";
import { submitErrorMessage, validationDetails } from "./completeRules";

interface Report {
  request: RequestDetail;
  body: CompletePayload;
  /** The report as the request had it when the form was opened. */
  basis: ReportBasis;
  /** Photos are still on the phone, so the report follows them. */
  afterPhotos: boolean;
}

interface Hands {
  userId: string;
  queue: Pick<ActionQueue, "forRequest" | "enqueue" | "remove">;
  queries: QueryClient;
  /** Completes when the queue is on the phone's disk. */
  stored(): Promise<void>;
}

/**
 * "sent": the server has it. "kept": it goes out by itself. "changed": the user will have to choose between two
 * reports. "blocked": it waits until he has settled a step that was refused before, "behindColleague": until the
 * colleague has signed in whose step stands before it.
 */
export type Outcome = "sent" | "kept" | "changed" | "blocked" | "behindColleague" | "refused";

/** Hands in the engineer's report: at once, or through the queue when something is in its way. */
export async function sendCompletion(report: Report, hands: Hands): Promise<Outcome> {
  const { request, body, basis, afterPhotos } = report;
  const { userId, queue, queries } = hands;
  const { id } = request;
  // The server has to hear of the earlier steps first.
  const isBehind = ownSteps(id, hands).some((step) => step.status !== "failed");
  if (afterPhotos || isBehind) return queueComplete("kept", report, hands);
  try {
    const current = await newest(request, queries);
    if (!isSame(reportBasis(current), basis)) return queueComplete("changed", report, hands);
    const ifMatch = current.updatedAt;
    await api(at("requests", id, "complete"), { method: "POST", body, ifMatch, user: userId });
  } catch (failure) {
    if (isTemporaryError(failure)) return queueComplete("kept", report, hands);
    await tellRefusal(failure, queries);
    return "refused";
  }
  stepTaken(newStep("COMPLETE", userId, request, body), { queue, queries });
  void queries.invalidateQueries({ queryKey: ["requests"] });
  return "sent";
}

const ownSteps = (requestId: string, { userId, queue }: Hands) =>
  queue.forRequest(requestId).filter((step) => step.userId === userId);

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

async function queueComplete(
  outcome: Outcome,
  { request, body, basis }: Report,
  hands: Hands,
): Promise<Outcome> {
  const { userId, queue } = hands;
  const isBlocked = ownSteps(request.id, hands).some((step) => step.status === "failed");
  if (!queue.enqueue(newStep("COMPLETE", userId, request, { ...body, reportBasis: basis }))) {
    await tell(
      "Отчёт не сохранён",
      `Отчёт по заявке ${request.number} уже ждёт отправки. Этот остался в форме.`,
    );
    return "refused";
  }
  await hands.stored();
  if (isBlocked) return "blocked";
  return isBehindColleague(queue.forRequest(request.id), userId) ? "behindColleague" : outcome;
}

async function tellRefusal(failure: unknown, queries: QueryClient): Promise<void> {
  const code = codeOf(failure);
  const details = failure instanceof ApiError ? failure.details : null;
  const lines =
    code === "VALIDATION_ERROR"
      ? validationDetails(details)
      : code === "TRANSITION_PRECONDITION_FAILED"
        ? preconditionFailures(details)
        : [];
  if (code === "STALE_VERSION" || code === "INVALID_TRANSITION") {
    void queries.invalidateQueries({ queryKey: ["requests"] });
  }
  const fallback = messageOf(failure, "Не удалось отправить отчёт");
  await tell("Не получилось", lines.join("\n") || submitErrorMessage(code, fallback));
}
