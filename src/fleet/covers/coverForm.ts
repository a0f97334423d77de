import type { FleetDispatcherCoverInput } from "@/model/fleet/dispatchBodies";
import { parseDateTimeInput } from "@/model/time/dateInput";
import type { Typed } from "@/ui/formStore";
import { windowLacks } from "../fieldWork/visit/windowRules";
import type { FleetDispatcherCoverList } from "./coverRecords";

export const EMPTY_COVER = { dispatcherId: "", branchName: "", startsAt: "", endsAt: "" };
export type CoverTexts = Typed<keyof typeof EMPTY_COVER>;

/** The branches that a dispatcher can cover: all but his own. */
export function branchesFor(dispatcherId: string, { dispatchers, branches }: FleetDispatcherCoverList) {
  const own = dispatchers.find(({ id }) => id === dispatcherId)?.fleetBranchName;
  return branches.filter((name) => name !== own);
}

export const coverLacks = (typed: CoverTexts) => [
  !typed.dispatcherId && "диспетчер",
  !typed.branchName && "филиал",
  ...windowLacks(typed),
];

/** The cover whose branch its dispatcher works in now. */
export const chosenCover = ({ items }: FleetDispatcherCoverList) =>
  items.find(({ active, selected }) => active && selected);

/** The branch that the server has him work in; none: all that he may see. */
export const branchOf = (covers: FleetDispatcherCoverList): string | null =>
  chosenCover(covers)?.branchName ?? covers.homeBranch;

export function coverBody(typed: CoverTexts): FleetDispatcherCoverInput | null {
  const { dispatcherId, branchName } = typed;
  const startsAt = parseDateTimeInput(typed.startsAt);
  const endsAt = parseDateTimeInput(typed.endsAt);
  return dispatcherId && branchName && startsAt && endsAt
    ? { dispatcherId, branchName, startsAt, endsAt }
    : null;
}
