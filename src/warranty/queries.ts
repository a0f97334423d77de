import { at } from "@/core/at";
import { read } from "@/core/read";
import type {
  ClaimPreview,
  FleetClaimPreview,
  ManufacturerClaim,
  RequestManufacturerClaim,
} from "@/model/warranty/claimRecords";

/** The claim to the machine's maker that a warranty request may need before it is closed. */
export const manufacturerClaim = (requestId: string) =>
  read<RequestManufacturerClaim>(
    ["requests", "manufacturer-claim", requestId],
    at("requests", requestId, "manufacturer-claim"),
  );

/** What a change of a request's claim touches. */
export const touchedByClaim = (requestId: string) => [
  manufacturerClaim(requestId).queryKey,
  ["manufacturer-claims"],
];

/** A claim that came to the user's company. */
export const incomingClaim = (id: string) =>
  read<ManufacturerClaim>(["incoming-claims", "detail", id], at("incoming-claims", id));

/** A claim as its recipient on the platform sees it. */
export const claimPreview = (id: string) =>
  read<ClaimPreview>(
    ["manufacturer-claims", id, "recipient-preview"],
    at("manufacturer-claims", id, "recipient-preview"),
  );

/** The claim of a machine's owner as it would go out. */
export const fleetClaimPreview = (requestId: string) =>
  read<FleetClaimPreview>(
    ["requests", requestId, "claim-recipient-preview"],
    at("requests", requestId, "manufacturer-claim", "recipient-preview"),
  );

/** The claim under which a removed unit of the request can go back to the factory. */
export const replacementReturn = (requestId: string) =>
  read<{ claim: ManufacturerClaim | null }>(
    ["replacement-return", requestId],
    at("requests", requestId, "replacement-return"),
  );
