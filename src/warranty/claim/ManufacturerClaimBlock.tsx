/*
 * Chooses what a request shows about its claim to the maker. One query brings the state: nothing
 * is drawn until it has data worth showing, then either the block for a claim not yet filed or the
 * filed claim with its history. The right to write is worked out here once and handed down.
 */
import { useQuery } from "@tanstack/react-query";
import { useSession } from "@/core/session";
import { abilitiesOf } from "@/model/account/rights";
import type { RequestStatus } from "@/model/requests/requestCodes";
import { manufacturerClaim } from "../queries";
import { ClaimHistory } from "./ClaimHistory";
import { hasClaimToShow } from "./claimRules";
import { FiledClaim } from "./FiledClaim";
import { UnfiledClaim } from "./UnfiledClaim";

interface Props {
  requestId: string;
  requestStatus: RequestStatus;
}

/** The claim of a request to the machine's maker, from the first hint to the last compensation. */
export function ManufacturerClaimBlock({ requestId, requestStatus }: Props) {
  const { user } = useSession();
  const { claimWrite } = abilitiesOf(user);
  const { data } = useQuery(manufacturerClaim(requestId));
  if (!data || !hasClaimToShow(data)) return null;
  const { claim } = data;
  // The two flags passed on cannot both be true: `isDone` needs COMPLETED_BY_ENGINEER or CLOSED,
  // `isFleetDraft` needs DRAFT and a fleet owner's company.
  if (!claim) {
    return (
      <UnfiledClaim
        requestId={requestId}
        state={data}
        isDone={requestStatus === "COMPLETED_BY_ENGINEER" || requestStatus === "CLOSED"}
        isFleetDraft={user?.companyMode === "FLEET_OWNER" && requestStatus === "DRAFT"}
        mayWrite={claimWrite}
      />
    );
  }
  return (
    <>
      <FiledClaim claim={claim} mayWrite={claimWrite} />
      <ClaimHistory claimId={claim.id} events={claim.events} work={claim.commercialWork} />
    </>
  );
}
