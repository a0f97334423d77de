import type { QueryClient } from "@tanstack/react-query";
import { router } from "expo-router";
import { useSession } from "@/core/session";
import { can } from "@/model/account/rights";
import { canConfirmAbsences } from "../absenceRules";
import { reassignment } from "./absenceQueries";

/** Whether the viewer may hand an absent engineer's requests to others. */
export function useCanReassign(): boolean {
  const { user } = useSession();
  return !!user && canConfirmAbsences(user.role) && can(user.role, "request:assign", user.companyMode);
}

/**
 * Opens the requests that fall into an absence, if there are any, and gives whether it did. The absence itself is
 * saved by then, so a failure counts as none: the requests wait on the day's board.
 */
export async function openAbsenceReassign(
  queries: QueryClient,
  absenceId: string,
  /** Whether the list takes the place of the screen on top; asked once the list is there. */
  mayReplace: () => boolean = () => false,
): Promise<boolean> {
  const fresh = { ...reassignment(absenceId), staleTime: 0, retry: false };
  const answer = await queries.fetchQuery(fresh).catch(() => null);
  if (!answer?.requests.length) return false;
  const screen = { pathname: "/staff/absence-reassign", params: { id: absenceId } } as const;
  if (mayReplace()) router.replace(screen);
  else router.push(screen);
  return true;
}
