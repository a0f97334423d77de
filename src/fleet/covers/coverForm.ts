import type { FleetDispatcherCoverInput } from "@/model/fleet/dispatchBodies";
import { parseDateTimeInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import type { FleetDispatcherCoverList } from "./coverRecords";

export const EMPTY_COVER = { dispatcherId: "", branchName: "", startsAt: "", endsAt: "" };
export type CoverTexts = Typed<keyof typeof EMPTY_COVER>;

/** The branches that a dispatcher can cover: all but his own. */
export function branchesFor(dispatcherId: string, { dispatchers, branches }: FleetDispatcherCoverList) {
  const own = dispatchers.find(({ id }) => id === dispatcherId)?.fleetBranchName;
  return branches.filter((name) => name !== own);
}

export function coverBody(typed: CoverTexts): FleetDispatcherCoverInput | null {
  const { dispatcherId, branchName } = typed;
  const startsAt = parseDateTimeInput(typed.startsAt);
  const endsAt = parseDateTimeInput(typed.endsAt);
  return dispatcherId && branchName && startsAt && endsAt
    ? { dispatcherId, branchName, startsAt, endsAt }
    : null;
}
