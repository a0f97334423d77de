import { ApiError, heldFor, isTemporaryError, statusOf } from "@/core/errors";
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
    case "COMPLETE":
      return ["INVALID_TRANSITION", "STALE_VERSION", "NOT_ASSIGNEE"].includes(error.code);
    case "ADDITION_SIGN":
      return !isTemporaryError(error) && statusOf(error) !== 401 && !heldFor(error);
    default:
      return false;
  }
}

type Transition = "ACCEPT" | "ARRIVE" | "COMPLETE";

type SeenRequest = Pick<
  RequestDetail,
  | "status"
  | "assignedTo"
  | "engineerReport"
  | "engineerHours"
  | "equipmentHoursAtWork"
  | "additions"
  | "history"
>;

/** Whether the request shows the step as done, by this user and in this form. */
export function isDone(step: NewAction, request: SeenRequest): boolean {
  switch (step.code) {
    case "ACCEPT":
    case "ARRIVE":
      return (
        (hasPassed(step.code, request) && request.assignedTo?.id === step.userId) ||
        isNoted(step, step.code, request)
      );
    case "COMPLETE":
      // The office may have sent the works back since, or put the report into its own words.
      return (
        isNoted(step, step.code, request) ||
        (holdsReport(request, step.body) &&
          transitionsTo(step.code, request).some(({ actor }) => actor.id === step.userId))
      );
    case "ADDITION_SIGN":
      return isAnswered(request, step.body);
    default:
      return false;
  }
}

/** Whether the request, as it stands now, can't have taken the step. */
export function surelyLacks(step: NewAction, request: SeenRequest): boolean {
  switch (step.code) {
    case "ACCEPT":
    case "ARRIVE":
    case "COMPLETE":
      return (
        TRANSITIONS[step.code].from.includes(request.status) &&
        (!isDone(step, request) || isOfEarlierReport(step, request))
      );
    case "ADDITION":
      return request.additions.length === 0;
    case "ADDITION_SIGN":
      return request.additions.some(({ id, status }) => id === step.body?.additionId && status === "PENDING");
    default:
      return false;
  }
}

function hasPassed(code: Transition, { status }: SeenRequest): boolean {
  const reached = REQUEST_STATUSES.indexOf(TRANSITIONS[code].to);
  return status !== "CANCELLED" && REQUEST_STATUSES.indexOf(status) >= reached;
}

/** The office has sent the works back, and the engineer hands them in anew in the same words. */
function isOfEarlierReport({ code, triedAt }: NewAction, request: SeenRequest): boolean {
  const last = code === "COMPLETE" && transitionsTo(code, request).at(-1);
  return !!last && !!triedAt && last.createdAt < triedAt;
}

const transitionsTo = (code: Transition, { history }: SeenRequest) =>
  history.filter(({ kind, toStatus }) => kind === "TRANSITION" && toStatus === TRANSITIONS[code].to);

/** Accepts and arrivals are first tried by their screens, and made into a step when that has failed. */
const FIRST_TRY_MS = 2 * 60_000;

/** Whether the last such step in the request's history is the user's, and no older than his first try of this one. */
function isNoted(step: NewAction, code: Transition, request: SeenRequest): boolean {
  const last = transitionsTo(code, request).at(-1);
  if (last?.actor.id !== step.userId) return false;
  if (code === "COMPLETE") {
    // Other words that nobody has changed since are another report of his, from this phone or a second one.
    const isChanged = request.history.at(-1) !== last;
    return isChanged && !!step.triedAt && last.createdAt >= step.triedAt;
  }
  return Date.parse(last.createdAt) >= Date.parse(step.queuedAt) - FIRST_TRY_MS;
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
