/*
 * Joins the request's own claim with the manufacturer's claim, which is read separately, and lets
 * the close gate turn both into a list of issues.
 */
import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestDetail } from "@/model/requests/requestDetail";
import { warrantyCloseIssues } from "./closeGate";
import { manufacturerClaim } from "./queries";

/** What keeps the user from closing a warranty request; only asked while closing is what comes next. */
export function useCloseIssues({ id, type, claim }: RequestDetail, closes: boolean) {
  const { claims } = abilitiesOf(useSession().user);
  // The checks also switch the query off, so other requests never ask for a manufacturer's claim.
  const applies = closes && claims && type === "WARRANTY" && claim !== null;
  const { data, isLoading } = useQuery({ ...manufacturerClaim(id), enabled: applies });
  // While isLoading is true, an empty list means "not known yet", not "nothing in the way".
  if (!applies || !data) return { issues: [], isLoading };
  const manufacturerClaimStatus = data.claim?.status ?? null;
  return {
    issues: warrantyCloseIssues({ ...claim, claimRequired: data.required, manufacturerClaimStatus }),
    isLoading,
  };
}
