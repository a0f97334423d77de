import { at } from "@/core/at";
import { read } from "@/core/read";
import { fieldWorkPath } from "../queries";

/** Another request of the same engineer on the same site, which has no window yet. */
export interface VisitGroupCandidate {
  id: string;
  number: string;
  title: string;
}

/** What is needed for one machine of a group visit. */
export interface GroupPreparationRow {
  requestId: string;
  number: string;
  /** Of this row alone. */
  version: string;
  work: string;
  /** When the engineer turns to this machine. */
  startsAt: string;
  equipment: string;
  preparedAt: string | null;
  /** To bring along; may be empty. */
  tools: string;
  canPrepare: boolean;
  checks: { label: string; state: string; detail: string }[];
}

export const groupPath = (requestId: string, ...rest: string[]) =>
  fieldWorkPath(requestId) + at("visit-group", ...rest);

export const groupCandidates = (requestId: string) =>
  read<VisitGroupCandidate[]>(
    ["fleet", "visit-group-candidates", requestId],
    groupPath(requestId, "candidates"),
  );

export const GROUP_PREPARATION = ["fleet", "group-preparation"];
export const groupPreparation = (requestId: string) =>
  read<{ rows: GroupPreparationRow[] }>(
    [...GROUP_PREPARATION, fieldWorkPath(requestId)],
    groupPath(requestId, "preparation"),
    { refetchInterval: 30_000 },
  );
