import { useQueryClient } from "@tanstack/react-query";
import { router, useNavigation } from "expo-router";
import { useSession } from "@/core/session";
import { can } from "@/model/account/rights";
import { canConfirmAbsences } from "../absenceRules";
import { leftToReassign } from "./absenceQueries";

/** Whether the viewer may hand an absent engineer's requests to others. */
export function useCanReassign(): boolean {
  const { user } = useSession();
  return !!user && canConfirmAbsences(user.role) && can(user.role, "request:assign", user.companyMode);
}

/**
 * Opens the requests that fall into an absence, and tells what came of it. "none": no request is left, or the absence is
 * gone. "left": the user has gone on to another screen before the answer came.
 */
export function useOpenAbsenceReassign() {
  const queries = useQueryClient();
  const navigation = useNavigation();
  return async (
    id: string,
    open: "push" | "replace" = "push",
  ): Promise<"opened" | "none" | "unread" | "left"> => {
    const requests = await leftToReassign(queries, id).catch(() => null);
    if (!navigation.isFocused()) return "left";
    if (!requests) return "unread";
    if (requests.length === 0) return "none";
    router[open]({ pathname: "/staff/absence-reassign", params: { id } });
    return "opened";
  };
}
