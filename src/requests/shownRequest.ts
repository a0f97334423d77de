import type { QueryClient } from "@tanstack/react-query";
import type { Addition } from "@/model/requests/additions";
import { type ReportBasis, reportBasis } from "@/model/requests/reportBasis";
import type { RequestDetail, RequestPhoto } from "@/model/requests/requestDetail";
import type { RequestListItem, RequestListPage } from "@/model/requests/requestList";
import type { CommercialWarrantyFieldData } from "@/model/warranty/commercialRecords";
import type { NewAction } from "@/sync/queuedAction";
import { withQueuedSteps } from "@/sync/queueRules";
import { commercialWarrantyFields } from "@/warranty/commercial/queries";
import type { AdditionSignature } from "./additions/additionSignature";
import { isGone, markGone } from "./goneRequest";
import { requestDetail } from "./queries";

// What the server has just taken shows at once: on a weak line it may be long until the request is read again.

/** A request that the user himself has changed since it was read: its version is no longer the server's. */
type OwnChange = RequestDetail & { changedByUser?: true };

function change(queries: QueryClient, id: string, next: (known: RequestDetail) => RequestDetail): void {
  queries.setQueryData(
    requestDetail(id).queryKey,
    (known): OwnChange | undefined => known && { ...next(known), changedByUser: true },
  );
}

/** Notes that a step or a photo of the user's own has changed the request. Reading it again ends that. */
export function noteOwnChange(queries: QueryClient, id: string): void {
  change(queries, id, (known) => known);
}

/**
 * The version to name with a change of the request. After a change of the user's own there is none to name: the one
 * in hand would pass his change off as a dispatcher's.
 */
export function versionInHand(
  queries: QueryClient,
  { id, updatedAt }: Pick<RequestDetail, "id" | "updatedAt">,
) {
  const known: OwnChange | undefined = queries.getQueryData(requestDetail(id).queryKey);
  return known?.changedByUser ? undefined : updatedAt;
}

const ACTIVE = { queryKey: ["requests", "active"] };

/** How long the screens that show a request may take to close. */
const CLOSING_MS = 10_000;

/**
 * Takes a request that is no longer the user's to read off the phone, and reads all others again. Its card goes last:
 * without it the screens that are closing would ask the server once more.
 */
export function forgetRequest(queries: QueryClient, id: string): void {
  queries.setQueriesData<RequestListPage>(
    ACTIVE,
    (page) => page && { ...page, items: page.items.filter((item) => item.id !== id) },
  );
  const { queryKey } = requestDetail(id);
  const card = queries.getQueryCache().find({ queryKey });
  void queries.invalidateQueries({ queryKey: ["requests"], predicate: (query) => query !== card });
  markGone(queries, queryKey);
  // It counts as read just now.
  queries.setQueryData(queryKey, (known) => known);
  // The request may have come back to him meanwhile.
  const isStillGone = () => isGone(queries.getQueryData(queryKey));
  setTimeout(() => queries.removeQueries({ queryKey, type: "inactive", predicate: isStillGone }), CLOSING_MS);
}

export function showTakenStep(queries: QueryClient, step: NewAction): void {
  // What was asked for before the step would undo it, and count as fresh.
  void queries.cancelQueries(ACTIVE);
  void queries.cancelQueries({ queryKey: requestDetail(step.requestId).queryKey, exact: true });
  change(queries, step.requestId, (known) => {
    if (step.code === "ADDITION_SIGN") return { ...known, additions: known.additions.map(answeredBy(step)) };
    const moved = past(known, step);
    if (step.code !== "COMPLETE" || moved === known) return moved;
    // Without his report on the card, an engineer out of reach would take it for lost.
    return { ...moved, ...reportBasis({ ...known, ...(step.body as Partial<ReportBasis>) }) };
  });
  const listed = (item: RequestListItem) => {
    const standing = { status: item.status, availableTransitions: [], arrivedAt: null };
    return item.id === step.requestId ? { ...item, status: past(standing, step).status } : item;
  };
  queries.setQueriesData<RequestListPage>(
    ACTIVE,
    (page) => page && { ...page, items: page.items.map(listed) },
  );
}

/** The addition that the customer has answered, as his answer leaves it. */
function answeredBy({ body }: NewAction): (addition: Addition) => Addition {
  const { additionId, agree, signerName, signerPosition, signedAt, reason } =
    body as unknown as AdditionSignature & { additionId: string };
  const decision = agree
    ? ({ status: "APPROVED", approvedVia: "SIGNATURE" } as const)
    : ({ status: "REJECTED", rejectReason: reason ?? null } as const);
  return (addition) =>
    addition.id === additionId
      ? { ...addition, ...decision, signerName, signerPosition, signedAt }
      : addition;
}

/** A request as it stands once the server has taken a step. */
function past<R extends Pick<RequestDetail, "status" | "availableTransitions" | "arrivedAt">>(
  request: R,
  step: NewAction,
): R {
  if (step.code !== "COMPLETE")
    return withQueuedSteps(request, [{ ...step, status: "sending", attempts: 1 }]);
  // An answer that comes late must not open a closed request again.
  if (request.status !== "ON_OBJECT") return request;
  return { ...request, status: "COMPLETED_BY_ENGINEER", availableTransitions: [] };
}

export function showSentPhoto(
  queries: QueryClient,
  requestId: string,
  photo: RequestPhoto,
  uploadKey: string,
): void {
  change(queries, requestId, (known) => ({
    ...known,
    photos: [...known.photos.filter(({ id }) => id !== photo.id), photo],
  }));
  // A photo that is ticked for the dispatcher has left the queue: it stays ticked as the server's.
  queries.setQueriesData<CommercialWarrantyFieldData>(
    { queryKey: commercialWarrantyFields(requestId) },
    (known) =>
      known && {
        ...known,
        photos: [...known.photos.filter(({ id }) => id !== photo.id), { id: photo.id, uploadKey }],
      },
  );
}
