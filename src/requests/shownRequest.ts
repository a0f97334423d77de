import type { QueryClient } from "@tanstack/react-query";
import type { ReportBasis } from "@/model/requests/reportBasis";
import type { RequestDetail, RequestPhoto } from "@/model/requests/requestDetail";
import type { RequestListItem, RequestListPage } from "@/model/requests/requestList";
import type { NewAction } from "@/sync/queuedAction";
import { withQueuedSteps } from "@/sync/queueRules";
import { listedWithSteps } from "./listedWithSteps";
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
  // It counts as read just now.
  queries.setQueryData(queryKey, (known) => known);
  setTimeout(() => queries.removeQueries({ queryKey, type: "inactive" }), CLOSING_MS);
}

export function showTakenStep(queries: QueryClient, step: NewAction): void {
  const taken = [{ ...step, status: "sending" as const, attempts: 1 }];
  const isReport = step.code === "COMPLETE";
  // What was asked for before the step would undo it, and count as fresh.
  void queries.cancelQueries(ACTIVE);
  void queries.cancelQueries({ queryKey: requestDetail(step.requestId).queryKey, exact: true });
  change(queries, step.requestId, (known) =>
    isReport ? withReport(known, step.body) : withQueuedSteps(known, taken),
  );
  const listed = (item: RequestListItem) =>
    isReport && item.id === step.requestId && item.status === "ON_OBJECT"
      ? { ...item, status: HANDED_IN }
      : listedWithSteps(item, taken);
  queries.setQueriesData<RequestListPage>(
    ACTIVE,
    (page) => page && { ...page, items: page.items.map(listed) },
  );
}

const HANDED_IN = "COMPLETED_BY_ENGINEER" as const;

/** Without his report on the card, an engineer out of reach would take it for lost. */
function withReport(known: RequestDetail, report: Partial<ReportBasis> = {}): RequestDetail {
  // An answer that comes late must not open a closed request again.
  if (known.status !== "ON_OBJECT") return known;
  const {
    engineerReport = known.engineerReport,
    engineerHours = known.engineerHours,
    equipmentHoursAtWork = known.equipmentHoursAtWork,
  } = report;
  const its = { engineerReport, engineerHours, equipmentHoursAtWork };
  return { ...known, ...its, status: HANDED_IN, availableTransitions: [] };
}

export function showSentPhoto(queries: QueryClient, requestId: string, photo: RequestPhoto): void {
  change(queries, requestId, (known) => ({
    ...known,
    photos: [...known.photos.filter(({ id }) => id !== photo.id), photo],
  }));
}
