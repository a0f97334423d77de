import { at } from "@/core/at";
import { read } from "@/core/read";
import type { ActRevision, ActRevisionBasis } from "./revisionRecords";

const POLL_MS = 15_000;

export const actRevisions = (requestId: string) =>
  read<ActRevision[]>(
    ["act-revisions", requestId],
    at("requests", requestId, "repair-record", "act-revisions"),
    {
      refetchInterval: ({ state }) =>
        state.data?.some(({ status }) => status === "PENDING") ? POLL_MS : false,
    },
  );

/** Only for the form that proposes a revision: it must not build on sums that have changed since. */
export const actRevisionBasis = (requestId: string) =>
  read<ActRevisionBasis>(
    ["act-revision-basis", requestId],
    at("requests", requestId, "repair-record", "act-revisions", "basis"),
    { staleTime: 0, refetchInterval: POLL_MS },
  );
