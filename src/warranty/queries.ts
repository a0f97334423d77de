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

/** Begins the keys of the claims that came to the user's company. */
const INCOMING = "incoming-claims";

/** By where they stand, or (`EXPERTISE`) those whose unit is examined, of everybody or of the user alone. */
export const incomingClaims = (tab: string, expertise: string) =>
  read<ManufacturerClaim[]>([INCOMING, "list", tab, expertise], at(INCOMING), {
    query: tab === "EXPERTISE" ? { expertise } : { status: tab },
  });

/** A claim that came to the user's company. While it waits for an answer of either side, it is read again and again. */
export const incomingClaim = (id: string) =>
  read<ManufacturerClaim>([INCOMING, "detail", id], at(INCOMING, id), {
    refetchInterval: ({ state }) =>
      state.data?.status === "SENT" || state.data?.status === "INFO_REQUESTED" ? 30_000 : false,
  });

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

/** What a change of a request's claim touches. */
export const touchedByClaim = (requestId: string) => [
  manufacturerClaim(requestId).queryKey,
  replacementReturn(requestId).queryKey,
  ["manufacturer-claims"],
];
