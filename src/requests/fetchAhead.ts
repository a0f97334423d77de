import type { QueryClient } from "@tanstack/react-query";
import { freshFor } from "@/core/freshFor";
import { groupPreparation } from "@/fleet/fieldWork/group/groupQueries";
import { fleetFieldWork } from "@/fleet/fieldWork/queries";
import { acceptanceReviews } from "./acceptance/queries";
import { isRecent, RECENT_MS, requestDetail } from "./queries";

/**
 * Reads what an engineer will open later, perhaps without a network: the cards of his requests, what a fleet has agreed
 * on about his visits, and the remarks that he has to answer before he hands returned works in again.
 */
export function fetchAhead(
  queries: QueryClient,
  requests: readonly { id: string }[],
  { ofFleet }: { ofFleet: boolean },
): void {
  for (const { id } of requests) {
    void readCard(queries, id);
    if (ofFleet) void readVisit(queries, id);
  }
}

/** Unlike a card, whose family is refreshed all the time, these are read again once something has touched them. */
const staleTime = freshFor(RECENT_MS);

async function readCard(queries: QueryClient, id: string): Promise<void> {
  const detail = requestDetail(id);
  if (!isRecent(queries.getQueryState(detail.queryKey)?.dataUpdatedAt)) await queries.prefetchQuery(detail);
  if (queries.getQueryData(detail.queryKey)?.returnReason)
    await queries.prefetchQuery({ ...acceptanceReviews(id), staleTime });
}

async function readVisit(queries: QueryClient, id: string): Promise<void> {
  const work = fleetFieldWork(id);
  await queries.prefetchQuery({ ...work, staleTime });
  if (queries.getQueryData(work.queryKey)?.visitGroup)
    await queries.prefetchQuery({ ...groupPreparation(id), staleTime });
}
