import { ApiError, isHeldUntilUserActs, isTemporaryError, statusOf } from "@/core/errors";
import { REQUEST_STATUSES } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { TRANSITIONS } from "@/model/requests/transitions";
import type { NewAction, QueuedAction } from "./queuedAction";

// The answer to a step can get lost after the server took the step. Sent again, the step is refused, because the
// request has already moved on. Then the request itself tells whether the step is done.

/** Whether this refusal may mean that the step was done before. */
export function mayBeDone({ code }: QueuedAction, error: unknown): boolean {
  if (!(error instanceof ApiError)) return false;
  switch (code) {
    case "ACCEPT":
    case "ARRIVE":
      return error.code === "INVALID_TRANSITION";
    case "COMPLETE":
      return error.code === "INVALID_TRANSITION" || error.code === "STALE_VERSION";
    case "ADDITION_SIGN":
      return !isTemporaryError(error) && statusOf(error) !== 401 && !isHeldUntilUserActs(error);
    default:
      return false;
  }
}

type SeenRequest = Pick<
  RequestDetail,
  "status" | "assignedTo" | "engineerReport" | "engineerHours" | "equipmentHoursAtWork" | "additions"
>;

/** Whether the request shows the step as done, by this user and in this form. */
export function isDone(step: NewAction, request: SeenRequest): boolean {
  switch (step.code) {
    case "ACCEPT":
    case "ARRIVE":
      return hasPassed(step.code, request) && request.assignedTo?.id === step.userId;
    case "COMPLETE":
      return (
        hasPassed(step.code, request) &&
        request.assignedTo?.id === step.userId &&
        holdsReport(request, step.body)
      );
    case "ADDITION_SIGN":
      return isAnswered(request, step.body);
    default:
      return false;
  }
}

function hasPassed(code: "ACCEPT" | "ARRIVE" | "COMPLETE", { status }: SeenRequest): boolean {
  const reached = REQUEST_STATUSES.indexOf(TRANSITIONS[code].to);
  return status !== "CANCELLED" && REQUEST_STATUSES.indexOf(status) >= reached;
}

const trimmed = (text: unknown): unknown => (typeof text === "string" ? text.trim() : text);

function holdsReport(request: SeenRequest, body: QueuedAction["body"] = {}): boolean {
  return (
    trimmed(request.engineerReport) === trimmed(body.engineerReport) &&
    request.engineerHours === body.engineerHours &&
    request.equipmentHoursAtWork === (body.equipmentHoursAtWork ?? null)
  );
}

function isAnswered(request: SeenRequest, body: QueuedAction["body"] = {}): boolean {
  const addition = request.additions.find(({ id }) => id === body.additionId);
  if (!addition) return false;
  return body.agree
    ? addition.status === "APPROVED" &&
        addition.approvedVia === "SIGNATURE" &&
        addition.signerName === body.signerName
    : addition.status === "REJECTED" && addition.rejectReason === body.reason;
}
