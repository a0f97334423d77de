import type { QueryClient } from "@tanstack/react-query";
import { freshFor } from "@/core/freshFor";
import { groupPreparation } from "@/fleet/fieldWork/group/groupQueries";
import { fleetFieldWork } from "@/fleet/fieldWork/queries";
import type { RequestStatus } from "@/model/requests/requestCodes";
import type { RequestDetail } from "@/model/requests/requestDetail";
import type { RequestListItem } from "@/model/requests/requestList";
import { acceptanceReviews } from "./acceptance/queries";
import { isGone } from "./goneRequest";
import { isRecent, RECENT_MS, requestDetail } from "./queries";

/**
 * Reads what an engineer will open later, perhaps without a network: the cards of his requests, what a fleet has agreed
 * on about his visits, and the remarks that he has to answer before he hands returned works in again.
 */
export function fetchAhead(
  queries: QueryClient,
  requests: readonly Pick<RequestListItem, "id" | "status">[],
  { ofFleet }: { ofFleet: boolean },
): void {
  for (const { id, status } of requests) {
    void readCard(queries, id, status);
    if (ofFleet) void readVisit(queries, id);
  }
}

/** Unlike a card, whose family is refreshed all the time, these are read again once something has touched them. */
const staleTime = freshFor(RECENT_MS);

async function readCard(queries: QueryClient, id: string, status: RequestStatus): Promise<void> {
  const detail = requestDetail(id);
  const known = queries.getQueryState<RequestDetail>(detail.queryKey);
  // The list has it, and differently: a dispatcher has returned the works, or given the request back to him.
  const isOutdated = isGone(known?.data) || (!!known?.data && known.data.status !== status);
  if (isOutdated || !isRecent(known?.dataUpdatedAt))
    await queries.prefetchQuery(isOutdated ? { ...detail, staleTime: freshFor(0) } : detail);
  if (queries.getQueryData(detail.queryKey)?.returnReason)
    await queries.prefetchQuery({ ...acceptanceReviews(id), staleTime });
}

async function readVisit(queries: QueryClient, id: string): Promise<void> {
  const work = fleetFieldWork(id);
  await queries.prefetchQuery({ ...work, staleTime });
  if (queries.getQueryData(work.queryKey)?.visitGroup)
    await queries.prefetchQuery({ ...groupPreparation(id), staleTime });
}
