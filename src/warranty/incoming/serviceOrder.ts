import { at } from "@/core/at";
import { read } from "@/core/read";

export interface OrderOption {
  id: string;
  label: string;
}

/** The repair that a factory orders from an outside contractor because of a claim. */
export interface ClaimServiceOrderState {
  /** The claim still allows an order. */
  available: boolean;
  order: {
    id: string;
    number: string;
    /** To whom it was handed over, "DEALER" or the exchange; none for a draft. */
    listing: string | null;
    canPublish: boolean;
  } | null;
  /** The factory's own machines of the claim's brand. */
  machines: readonly OrderOption[];
  sites: readonly OrderOption[];
  /** Of this brand, and confirmed by the factory. */
  dealers: readonly OrderOption[];
}

export const serviceOrderPath = (claimId: string) => at("incoming-claims", claimId, "service-order");

export const claimServiceOrder = (claimId: string) =>
  read<ClaimServiceOrderState>(["claim-service-order", claimId], serviceOrderPath(claimId));
