import { at } from "@/core/at";
import { becomes, type Taken } from "@/core/taken";
import type { ManufacturerClaim } from "@/model/warranty/claimRecords";
import { incomingClaim, manufacturerClaim } from "./queries";

// Who filed a claim and who got it act on the same record, each through paths of its own.

export interface ClaimSide {
  claim: Pick<ManufacturerClaim, "id" | "requestId">;
  /** The user's company got the claim. */
  incoming: boolean;
}

export const claimPath = ({ claim, incoming }: ClaimSide, ...rest: string[]): string =>
  at(incoming ? "incoming-claims" : "manufacturer-claims", claim.id, ...rest);

/** What a step on the claim touches. */
export const touchedOn = ({ incoming }: Pick<ClaimSide, "incoming">) =>
  incoming ? [["incoming-claims"]] : [["manufacturer-claims"], ["requests", "manufacturer-claim"]];

/** The claim shows a step that it did not show at the press. */
export const claimShows = (
  { claim, incoming }: ClaimSide,
  is: (now: ManufacturerClaim) => boolean,
): Taken<unknown> =>
  incoming
    ? becomes(incomingClaim(claim.id), is)
    : becomes(manufacturerClaim(claim.requestId), ({ claim: now }) => !!now && is(now));
