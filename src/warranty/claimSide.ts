import { at } from "@/core/at";
import type { Query } from "@/core/readNow";
import { appears, becomes } from "@/core/taken";
import type { ManufacturerClaim, RequestManufacturerClaim } from "@/model/warranty/claimRecords";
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

/** Where the side reads the claim. */
const claimRecord = ({ claim, incoming }: ClaimSide) =>
  (incoming ? incomingClaim(claim.id) : manufacturerClaim(claim.requestId)) as Query<
    ManufacturerClaim | RequestManufacturerClaim
  >;

const claimIn = (record: ManufacturerClaim | RequestManufacturerClaim) =>
  "claim" in record ? record.claim : record;

/** The claim shows a step that it did not show at the press. */
export const claimShows = (side: ClaimSide, is: (now: ManufacturerClaim) => boolean) =>
  becomes(claimRecord(side), (record) => {
    const now = claimIn(record);
    return !!now && is(now);
  });

/** The claim holds an entry that was not there at the press. */
export const claimGains = <Entry extends { id: string }>(
  name: string,
  side: ClaimSide,
  entriesOf: (now: ManufacturerClaim) => readonly Entry[] | undefined,
  is: (entry: Entry) => boolean,
) =>
  appears(
    name,
    claimRecord(side),
    (record) => {
      const now = claimIn(record);
      return (now && entriesOf(now)) ?? [];
    },
    is,
  );
