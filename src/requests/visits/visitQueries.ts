import { at } from "@/core/at";
import { read } from "@/core/read";
import { becomes, type Taken } from "@/core/taken";
import type {
  FollowUpReplacement,
  FollowUpVisit,
  FollowUpVisitBoard,
  FollowUpWindow,
  OverdueVisitReply,
} from "@/model/requests/followUpVisits";

/** Everything about follow-up visits stands below this key. */
export const VISITS = ["follow-up-visits"];
const polled = { refetchInterval: 60_000 };

export const visitBoard = (requestId: string) =>
  read<FollowUpVisitBoard>([...VISITS, requestId], at("requests", requestId, "follow-up-visits"), polled);

/** An engineer's own visits, whatever their requests. */
export const ownVisits = () => read<FollowUpVisit[]>([...VISITS, "mine"], at("field-visits", "mine"), polled);

/**
 * How a change of a visit shows in the list on the screen: a request's, or without one the engineer's own, from which
 * reported and cancelled visits go.
 */
export function visitBecomes(
  requestId: string | undefined,
  { id }: FollowUpVisit,
  is: (now: FollowUpVisit | undefined) => boolean,
): Taken {
  const isSo = (visits: readonly FollowUpVisit[]) => is(visits.find((visit) => visit.id === id));
  return requestId === undefined
    ? becomes(ownVisits(), isSo)
    : becomes(visitBoard(requestId), ({ visits }) => isSo(visits));
}

export const overdueReplies = () =>
  read<OverdueVisitReply[]>([...VISITS, "overdue"], at("field-visits", "overdue"), polled);

/** Who could go instead, read anew once the visit has changed. */
export const replacements = ({ requestId, id, edit }: FollowUpVisit) =>
  read<FollowUpReplacement[]>(
    [...VISITS, requestId, id, "replacements", edit?.revision],
    at("requests", requestId, "follow-up-visits", id, "replacements"),
  );

/** A search for an engineer's free windows. Each press is a search of its own. */
export interface WindowSearch {
  engineerId: string;
  from: string;
  minutes: number;
  visitId?: string;
  press: number;
}

export const freeWindows = (requestId: string, search: WindowSearch | null) => {
  const { press, ...query } = search ?? { press: 0 };
  return read<FollowUpWindow[]>(
    ["visit-windows", requestId, search],
    at("requests", requestId, "follow-up-visits", "options"),
    // What the user chooses from must not change under his finger.
    { query, enabled: search !== null, retry: false, staleTime: Number.POSITIVE_INFINITY, gcTime: 0 },
  );
};
