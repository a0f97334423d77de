import { useQueryClient } from "@tanstack/react-query";
import { router, useNavigation } from "expo-router";
import { readNow } from "@/core/readNow";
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
 * saved by then, so a failure counts as none: the requests wait on the day's board. So they do when the user has gone
 * on to another screen before the answer came.
 */
export function useOpenAbsenceReassign() {
  const queries = useQueryClient();
  const navigation = useNavigation();
  return async (id: string, open: "push" | "replace" = "push"): Promise<boolean> => {
    const answer = await readNow(queries, reassignment(id)).catch(() => null);
    if (!answer?.requests.length || !navigation.isFocused()) return false;
    router[open]({ pathname: "/staff/absence-reassign", params: { id } });
    return true;
  };
}
