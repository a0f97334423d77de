import type { QueryClient } from "@tanstack/react-query";
import type { RequestDetail, RequestPhoto } from "@/model/requests/requestDetail";
import type { NewAction } from "@/sync/queuedAction";
import { withQueuedSteps } from "@/sync/queueRules";
import { requestDetail } from "./queries";

// What the server has just taken shows at once: on a weak line it may be long until the request is read again.

function change(queries: QueryClient, id: string, next: (known: RequestDetail) => RequestDetail): void {
  queries.setQueryData(requestDetail(id).queryKey, (known) => known && next(known));
}

export function showTakenStep(queries: QueryClient, step: NewAction): void {
  change(queries, step.requestId, (known) =>
    withQueuedSteps(known, [{ ...step, status: "sending", attempts: 1 }]),
  );
}

export function showSentPhoto(queries: QueryClient, requestId: string, photo: RequestPhoto): void {
  change(queries, requestId, (known) => ({
    ...known,
    photos: [...known.photos.filter(({ id }) => id !== photo.id), photo],
  }));
}
